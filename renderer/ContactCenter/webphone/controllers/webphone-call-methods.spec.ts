/*
 * Checks which toasts the agent sees when the platform refuses to end a consultation and the
 * colleague then declines. The single test body runs twice: the refusal arrives either as a
 * rejected `sendInfo` request or as a later `CommandFailed` event. The toasts, the session and the
 * user agent are faked, while the call store, the event handler and the controller come from the
 * application's own providers. The calls and their sessions must be stored before the hangup and
 * the events, which refer to them by `callid`.
 */
import { TestBed } from '@angular/core/testing';
import { fake } from '@core/testing/fake';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { applicationProviders } from '../../app.providers';
import { WebphoneEventHandlerService } from '../call-control/webphone-event-handler.service';
import { createCall, createParty } from '../calls/testing/create-call';
import { WebphoneCallStore } from '../calls/webphone-call.store';
import type { SipSession, SipUserAgent } from '../sip/sip.model';
import { WebphoneStateService } from '../state/webphone-state.service';
import { WebphoneCallMethodsController } from './webphone-call-methods.controller';

it.each(['response', 'event'])(
  'shows an error if the platform refuses to end a consultation by %s, and later that the colleague declined',
  async (refusal) => {
    const toasts = { openDefaultError: vi.fn(), openInfo: vi.fn(() => '') };
    TestBed.configureTestingModule({
      providers: [applicationProviders, fake(ToastNotificationsService, toasts)],
    });
    const isRefusedByResponse = refusal === 'response';
    const session = {
      // In the "event" run the request itself succeeds, so the refusal is known only once
      // `CommandFailed` is reported below.
      sendInfo: () => (isRefusedByResponse ? Promise.reject(new Error('480')) : Promise.resolve()),
    } as unknown as SipSession;
    TestBed.inject(WebphoneStateService).updateUserAgent({ isConnected: true } as SipUserAgent);
    const store = TestBed.inject(WebphoneCallStore);
    const startedParty = createParty('', { displayName: 'Ann' });
    store.set([
      createCall({ callid: 'main', consultativeReferenceId: 'consultation' }),
      createCall({ callid: 'consultation', parentReferenceId: 'main', startedParty }),
    ]);
    // Both calls share one session, so the answer is the same whichever call's session carries the
    // request.
    for (const callid of ['main', 'consultation']) store.webphoneSessions.set(callid, session);
    const handler = TestBed.inject(WebphoneEventHandlerService);
    const report = (event_name: 'CommandFailed' | 'ConsultantDisconnected') =>
      handler.infoHandler({ callid: 'main', cevent: { event_name, parties: [] } });

    const hangup = TestBed.inject(WebphoneCallMethodsController).hangup({ callid: 'consultation' });
    // The hangup may reject, and an uncaught rejection would end the test before its assertions.
    await hangup.catch(() => undefined);
    if (!isRefusedByResponse) await report('CommandFailed');
    expect(toasts.openDefaultError).toHaveBeenCalledOnce();

    // The event names the main call and carries no parties, so "Ann" has to come from the stored
    // consultation, which must therefore outlive the refused hangup.
    await report('ConsultantDisconnected');
    expect(toasts.openInfo).toHaveBeenCalledExactlyOnceWith('Ann is busy or declined your call.');
  },
);
