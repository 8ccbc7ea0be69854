/*
 * Tests a card's store, query and services together with the real call store. `openCard` sets up a
 * card, then a test changes the call or the card and reads back the size, the open screen and the
 * dial pad. The expected changes come from the subscriptions in the actualizer and the listener,
 * not from direct calls to them.
 */
import { TestBed } from '@angular/core/testing';
import { applicationProviders } from '../../../app.providers';
import { createCall, createParty } from '../../calls/testing/create-call';
import type { WebphoneCall } from '../../calls/webphone-call.model';
import { WebphoneCallStore } from '../../calls/webphone-call.store';
import { WebphoneThirdMethodsController } from '../../controllers/webphone-third-methods.controller';
import type { SipSession } from '../../sip/sip.model';
import { WebphoneUiStateQuery } from '../ui-state/webphone-ui-state.query';
import { WebphoneUiStateStore } from '../ui-state/webphone-ui-state.store';
import { WebphoneItemStateActualizer } from './webphone-item-state.actualizer';
import { WebphoneItemStateService } from './webphone-item-state.service';
import { WebphoneItemThirdPartyListener } from './webphone-item-third-party.listener';
import { webphoneItemProviders } from './webphone-item.providers';
import { WebphoneItemQuery } from './webphone-item.query';

/** Creates the card of a new call, or the idle card. */
function openCard(call?: Partial<WebphoneCall>) {
  // The card's providers are registered in the test module itself, so the service, the query and
  // both subscribers share one store.
  TestBed.configureTestingModule({
    providers: [
      applicationProviders,
      WebphoneUiStateStore,
      WebphoneUiStateQuery,
      webphoneItemProviders,
    ],
  });
  const calls = TestBed.inject(WebphoneCallStore);
  const change = (fields: Partial<WebphoneCall>) => calls.update('call', fields);
  const service = TestBed.inject(WebphoneItemStateService);
  // Injecting these two is enough to start them, because they subscribe in their constructors.
  TestBed.inject(WebphoneItemStateActualizer);
  TestBed.inject(WebphoneItemThirdPartyListener);
  // Without a call the callid stays null, which makes this the idle card. Otherwise the call is
  // added before the card gets its callid, so that the card can find it.
  if (call) {
    calls.webphoneSessions.set('call', {} as SipSession);
    calls.add(createCall(call));
    service.updateCallid('call');
  }
  const query = TestBed.inject(WebphoneItemQuery);
  // Reads the store anew on each call, in the order size, call screen, dial pad.
  const read = () => {
    const { state, callState, dialpadState } = query.getValue();
    return [state, callState, dialpadState];
  };
  return { service, query, read, change };
}

const campaign = { id: '7', status: 'preview' } as WebphoneCall['campaign'];
const members = ['101', '102', '103'].map((number) => createParty(number));

it('opens the details of a campaign call, and again for the wrap-up', () => {
  const { service, read, change } = openCard({ direction: 'Outcamp', campaign });
  expect(read()).toEqual(['large', 'campaign', 'small']);
  // This also closes the details. The stream that watches the direction does not open them again,
  // since the call was a campaign call all along, so the wrap-up has to do it.
  service.updateState('small');
  change({ campaign: { ...campaign!, status: 'wrapup' } });
  expect(read()).toEqual(['large', 'campaign', 'small']);
});

it('collapses after a conference, unless another screen is open', () => {
  const { service, read, change } = openCard({ parties: members });
  expect(read()).toEqual(['small', null, 'small']);
  service.updateState('large');
  // Going from three parties to one ends the conference. A drop to two would leave the card
  // expanded.
  change({ parties: members.slice(0, 1) });
  expect(read()).toEqual(['small', null, 'small']);

  change({ parties: members });
  // An open screen sets `callState`, and then the end of the conference must not collapse the card
  // under the user.
  service.updateCallState('transfer');
  change({ parties: members.slice(0, 1) });
  expect(read()).toEqual(['large', 'transfer', 'large']);
});

it('closes the search for a consultant once the consultant has been called', () => {
  const { service, read, change } = openCard({});
  service.updateCallState('consultative');
  // The reference id appears for the first time here, which closes the search and collapses the
  // card with it.
  change({ consultativeReferenceId: 'call.consultative' });
  expect(read()).toEqual(['small', null, 'small']);
});

// Only the campaign details are remembered when the card collapses, so a transfer screen stays
// closed after the other call.
it.each([
  ['closes the transfer screen', 'transfer', null],
  ['closes the campaign details until the other call is over', 'campaign', 'campaign'],
] as const)('%s when the user answers another call', (_, callState, afterTalk) => {
  const { service, read } = openCard({});
  service.updateCallState(callState);
  const calls = TestBed.inject(WebphoneCallStore);
  calls.webphoneSessions.set('next', {} as SipSession);
  calls.add(createCall({ callid: 'next', direction: 'Incoming' }));
  calls.setActive('next');
  expect(read()).toContain(callState); // Still open, because the user may decline the new call
  // The answer turns the ringing call into one that the user is on, and that collapses this card.
  calls.update('next', { connectedDate: new Date() });
  expect(read()).toEqual(['small', null, 'small']);
  // The first call is active again, so the user is no longer on another call and the remembered
  // details open.
  calls.setActive('call');
  calls.remove('next');
  expect(read()[1]).toBe(afterTalk);
});

it('opens the dial pad with the number that another page provides', async () => {
  const { service, query, read } = openCard();
  const controller = TestBed.inject(WebphoneThirdMethodsController);
  // Expands the card with its settings, so that the test also shows that the request hides them.
  service.updateSettingsState('visible');
  await controller.expand('+15125558001');
  expect(read()).toEqual(['large', null, 'large']);
  expect(query.getValue()).toMatchObject({ phoneNumber: '+15125558001', settingsState: 'hidden' });
  await controller.collapse();
  expect(read()).toEqual(['small', null, 'small']);
});
