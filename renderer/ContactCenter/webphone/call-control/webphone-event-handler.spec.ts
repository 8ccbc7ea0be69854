/*
 * Checks that failure reports passed to `infoHandler` clear a call's `isTransferring` flag. Each
 * case puts one connected, transferring call in the real store, sends an ordinary state message
 * and then the failure, and reads the flag back after both.
 */
import { TestBed } from '@angular/core/testing';
import { applicationProviders } from '../../app.providers';
import type { CallInfoMessage } from '../calls/call-message.model';
import { createCall } from '../calls/testing/create-call';
import { WebphoneCallStore } from '../calls/webphone-call.store';
import { WebphoneEventHandlerService } from './webphone-event-handler.service';

const state = { ctrl_enabled: true, consultant_call_enabled: true, parties: [] };

it.each<[string, Omit<CallInfoMessage, 'callid'>]>([
  ['a failed command', { cevent: { event_name: 'CommandFailed', parties: [] } }],
  ['a failed transfer', { cfreport: { reason: 'Transfer' } }],
  ['failed dialling', { cevent: { event_name: 'DialFailed', parties: [] } }],
  ['an unreachable number', { cevent: { event_name: 'NumberUnreachable', parties: [] } }],
  [
    "the user's own number",
    {
      cstate: { ...state, state_name: 'MainCallActive', state_change_reason_name: 'CallToSelf' },
    },
  ],
])('allows another transfer after the platform has reported %s', async (_, failure) => {
  TestBed.configureTestingModule({ providers: [applicationProviders] });
  const store = TestBed.inject(WebphoneCallStore);
  // Reads the store again at each call. The id must match the one `createCall` gives by default;
  // without a match the result is undefined and both expectations fail.
  const isTransferring = () => store.getEntity('call')?.isTransferring;
  store.set([createCall({ isTransferring: true, connectedDate: new Date() })]);
  const handler = TestBed.inject(WebphoneEventHandlerService);

  // An ordinary active state must leave the flag set, which proves that the failure below is what
  // clears it.
  await handler.infoHandler({ callid: 'call', cstate: { ...state, state_name: 'MainCallActive' } });
  expect(isTransferring()).toBe(true);
  await handler.infoHandler({ callid: 'call', ...failure });
  expect(isTransferring()).toBe(false);
});
