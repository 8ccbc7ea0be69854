import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { dataProviders } from '@data/data.providers';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import { NullComponent } from '@ui-kit/null.component';
import { WebphoneCallStore } from '../calls/webphone-call.store';
import { createCall, createParty } from '../calls/testing/create-call';
import { BehaviorSubject } from 'rxjs';
import { CallRedirectionListener } from './call-redirection.listener';

it('shows the client of a new call, unless the user is there or was on the call before', async () => {
  const selectedTab$ = new BehaviorSubject('Colleagues');
  TestBed.configureTestingModule({
    providers: [
      dataProviders,
      provideRouter([{ path: '**', component: NullComponent }]),
      { provide: InteractionsQuery, useValue: { selectedTab$ } },
    ],
  });
  const router = TestBed.inject(Router);
  const store = TestBed.inject(WebphoneCallStore);
  TestBed.inject(CallRedirectionListener).init();
  const startedParty = createParty('+15125550101');
  const goesAfter = async (callid: string) => {
    store.set([createCall({ callid, startedParty })]);
    await new Promise((resolve) => setTimeout(resolve));
    return router.url;
  };

  await router.navigateByUrl('/reports');
  expect(await goesAfter('first')).toBe('/reports');
  await router.navigateByUrl('/supervisor');
  expect(await goesAfter('first')).toBe('/supervisor');
  await router.navigateByUrl('/reports');
  expect(await goesAfter('second')).toBe('/reports');
  await router.navigateByUrl('/supervisor');
  expect(await goesAfter('third')).toBe('/agent?interactionTab=Recent');
  selectedTab$.next('Recent');
  await router.navigateByUrl('/agent');
  expect(await goesAfter('fourth')).toBe('/agent');
});
