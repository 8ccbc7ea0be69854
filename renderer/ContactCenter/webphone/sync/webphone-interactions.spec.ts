/*
 * Sends one update action for two clients of the same call through the real service and call
 * store, with only the interactions query faked. Both names must reach the call's parties, which
 * shows that the second refresh builds on the first.
 */
import { TestBed } from '@angular/core/testing';
import type { EntityAction } from '@core/store/base-entity-store';
import { fake } from '@core/testing/fake';
import type { Interaction } from '@data/interactions/interaction.model';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import { of, Subject } from 'rxjs';
import { applicationProviders } from '../../app.providers';
import { createCall, createParty } from '../calls/testing/create-call';
import { WebphoneCallStore } from '../calls/webphone-call.store';
import { WebphoneInteractionsService } from './webphone-interactions.service';

it('shows the new names of two clients in a conference who are renamed at the same time', () => {
  const clients: Record<string, Interaction> = {
    ann: { id: 'ann', first_name: 'Ann' },
    bob: { id: 'bob', first_name: 'Bob' },
  };
  const actions$ = new Subject<EntityAction<string>>();
  const interactionsQuery = fake(InteractionsQuery, {
    // The clients count as loaded at once, so init subscribes to the actions immediately.
    selectClientsLoaded: () => of(true),
    selectEntityAction: () => actions$,
    getEntity: (id: string) => clients[id],
    getCurrentId: (id: string) => id,
  });
  // The fake comes after the application's providers, because the last provider for a token wins.
  TestBed.configureTestingModule({ providers: [applicationProviders, interactionsQuery] });
  const calls = TestBed.inject(WebphoneCallStore);
  // The parties start with bare ids, so the names can only come from the refresh.
  const parties = ['ann', 'bob'].map((id) => createParty('', { interactions: [{ id }] }));
  calls.set([createCall({ parties })]);
  TestBed.inject(WebphoneInteractionsService).init();

  actions$.next({ type: 'update', ids: ['ann', 'bob'] });
  // The subject delivers synchronously and the refresh awaits nothing, so the result can be read
  // right away.
  const names = calls.getEntity('call')?.parties.map(({ displayName }) => displayName);
  expect(names).toEqual(['Ann', 'Bob']);
});
