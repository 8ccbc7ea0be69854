/*
 * Checks with fake timers that the pause timer of one hold can't allow switching during the next.
 * The store and the state service are real, and the stubs need only the `init` that the query's
 * constructor calls.
 */
import { TestBed } from '@angular/core/testing';
import { CampaignsQuery } from '@data/campaigns/campaigns.query';
import { CampaignCallListener } from './campaign-call.listener';
import { PartyHelper } from './party-helper';
import { createCall } from './testing/create-call';
import { WebphoneCallInternalService } from './webphone-call-internal.service';
import { WebphoneCallStateService } from './webphone-call-state.service';
import { WebphoneCallStore } from './webphone-call.store';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it.each<[string, (state: WebphoneCallStateService) => void]>([
  ['the same call', () => {}],
  [
    'a consultation that has replaced its main call',
    (state) => {
      // Removal comes first, because it frees the id `main` and cancels its timer. Both calls have
      // an undefined `audioContext`, which counts as shared, so no audio is released.
      state.removeCall('main');
      state.updateCallid('consultation', 'main');
    },
  ],
])('blocks switching during a hold that soon follows another one, for %s', (_, changeCalls) => {
  const unused = [CampaignCallListener, CampaignsQuery, PartyHelper, WebphoneCallInternalService];
  TestBed.configureTestingModule({
    providers: unused.map((provide) => ({ provide, useValue: { init: () => undefined } })),
  });
  const store = TestBed.inject(WebphoneCallStore);
  const state = TestBed.inject(WebphoneCallStateService);
  const maySwitch = () => store.getEntity('main')?.canSwitch;
  store.set([createCall({ callid: 'main' }), createCall({ callid: 'consultation' })]);

  state.updateHold('main', true);
  vi.advanceTimersByTime(600);
  changeCalls(state);
  state.updateCanSwitch('main', false);
  // Now 1200 ms after the first hold, so its 1000 ms timer would have fired if still pending.
  vi.advanceTimersByTime(600);
  expect(maySwitch()).toBe(false);
  // Starts a fresh pause of 1000 ms, so switching is still blocked at 999.
  state.updateHold('main', false);
  vi.advanceTimersByTime(999);
  expect(maySwitch()).toBe(false);
  vi.advanceTimersByTime(1);
  expect(maySwitch()).toBe(true);
});
