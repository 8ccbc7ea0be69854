/*
 * Walks through the basic life of a call: dialling, tones, mute, hold, answering, consultation and
 * the ways a call can fail. Each test opens a TestWebphone, acts through its methods and checks
 * both ends, with hears for the agent's side and heardBy for the other party. Telephony sets how
 * the called numbers behave, and has to do so before the call is made. Results that come from the
 * platform are polled, since they arrive after the method has resolved.
 */
import { TestBed } from '@angular/core/testing';
import { IPC_PLATFORM } from '@core/platform/window';
import { fake } from '@core/testing/fake';
import { ToastNotificationsQuery } from '@core/toasts/toast-notifications.query';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { sleep } from '@core/utils/async-utils.model';
import {
  BusinessNumbersApiService,
  HttpBusinessNumbersApiService,
} from '@data/business-numbers/business-numbers-api.service';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import { wasAnswered } from './calls/call-rules.model';
import { telephony } from './testing/telephony';
import { TestWebphone } from './testing/test-engine';

const client = '+15125557001';
const consultant = '+15125557002';
const businessNumber = '+15125550100';

it('calls, sends tones, mutes, holds and hangs up, and then releases the audio', async () => {
  const webphone = await TestWebphone.open(10);
  const { methods } = webphone;
  // Starts both calls without waiting in between, so the second meets a first one that isn't
  // connected yet. With allSettled the expected rejection of the second doesn't hide the result of
  // the first.
  const [{ callid, guid }, second] = await Promise.allSettled([
    webphone.call(client),
    methods.call({ number: consultant }),
  ]).then(([first, second]) => {
    // Rethrows the original reason if the first call fails, so the test reports the real cause. It
    // also lets the type of first.value be narrowed.
    if (first.status === 'rejected') throw first.reason;
    return [first.value, second] as const;
  });
  expect(second).toMatchObject({ reason: new Error('Call in progress') });
  await expect.poll(() => webphone.hears(callid)).toEqual([1]);
  await expect.poll(() => webphone.heardBy(client)).toEqual(['agent']);
  // Reads the entry anew at each poll, because the interaction list is updated during and after
  // the call.
  const entry = () => TestBed.inject(InteractionsQuery).findByPhone(client);
  await expect.poll(entry).toMatchObject({ lastCallRealtimeStatus: 'Ongoing', requestGuid: guid });

  // Characters that are not tones are dropped: '(2)' must arrive as the single tone '2'. The check
  // also covers the order of the tones.
  for (const digits of ['1', '(2)', '#']) methods.dial({ callid, digits });
  const pressed = async () => (await telephony.listen(guid!))[0]?.tones.map(({ digit }) => digit);
  await expect.poll(pressed).toEqual(['1', '2', '#']);

  methods.mute(callid);
  await expect.poll(() => webphone.heardBy(client)).toEqual([]);
  methods.unmute(callid);
  await methods.toggleHold(callid);
  await webphone.until(callid, ({ isHold }) => isHold);
  await expect.poll(() => webphone.hears(callid)).toEqual([]);
  await methods.toggleHold(callid);
  await webphone.until(callid, ({ isHold }) => !isHold);
  await expect.poll(() => webphone.heardBy(client)).toEqual(['agent']);

  // Taken before the hangup, because there is no active call to read them from afterwards.
  const { audioContext, mediaStream } = webphone.active!;
  await methods.hangup({ callid });
  await webphone.isIdle();
  await expect.poll(entry).toMatchObject({ lastCallState: 'Connected' });
  await expect.poll(() => mediaStream!.getTracks()).toEqual([]);
  expect(audioContext.state).toBe('closed');
  expect(document.querySelectorAll('audio')).toHaveLength(1);
}, 60_000);

it('dials the number of the link that started the application, but not during another call', async () => {
  // Holds the callback that the webphone registers. The fake init passes the client's number to
  // it, so the number is dialled only if the callback was registered before init is called.
  let hand: ((number: string) => void) | undefined;
  const ipcPlatform = {
    console,
    onNumberTransferred: (callback: typeof hand) => (hand = callback),
    init: vi.fn(() => hand?.(client)),
  };
  // Delays the business numbers by three seconds, so the number from the link arrives before they
  // are loaded. The call must still be made.
  const createSlowApi = (): BusinessNumbersApiService => {
    const api = new HttpBusinessNumbersApiService();
    return { getAll: () => sleep(3000).then(() => api.getAll()) };
  };
  const webphone = await TestWebphone.open(14, [
    fake(IPC_PLATFORM, ipcPlatform),
    { provide: BusinessNumbersApiService, useFactory: createSlowApi },
  ]);
  await expect.poll(() => webphone.active?.startedParty?.number).toBe(client);
  expect(ipcPlatform.init).toHaveBeenCalledExactlyOnceWith('webphone');
  // A second link during the call must only show a toast. The consultant is not dialled.
  hand?.(consultant);
  const toasts = TestBed.inject(ToastNotificationsQuery);
  await expect.poll(() => toasts.getAll()).toMatchObject([{ message: 'Call in progress' }]);
  await webphone.methods.hangup(webphone.active!);
}, 60_000);

it('shows why a call has failed', async () => {
  const webphone = await TestWebphone.open(11);
  const { userGuid } = webphone.session;
  const toast = vi.spyOn(TestBed.inject(ToastNotificationsService), 'openDefaultError');
  // Collects each call that counts as answered at any moment of the failed attempts, not just at
  // the end. The list must stay empty, even for a call that is gone by the time of the check.
  const connected: unknown[] = [];
  webphone.calls
    .selectAll({ filterBy: wasAnswered })
    .subscribe((calls) => connected.push(...calls));
  await telephony.setHabit({ number: '+15125557003', habit: { kind: 'busy' } });
  await telephony.setHabit({ number: '+15125557004', habit: { kind: 'unreachable' } });
  // The last number is the agent's own extension, which needs no habit. Each round waits until the
  // webphone is idle, or the next call would meet one in progress.
  for (const [number, banner] of [
    ['+15125557003', 'line-busy'],
    ['+15125557004', 'number-unreachable'],
    [webphone.session.extension, 'call-to-self'],
  ] as const) {
    await webphone.methods.call({ number });
    await expect.poll(() => webphone.banner).toBe(banner);
    await webphone.isIdle();
  }
  expect(connected).toEqual([]);
  // The three failures above are explained by a banner, so none of them may also show the default
  // error.
  expect(toast).not.toHaveBeenCalled();
  await telephony.setRefusal({ userGuid, status: 503 });
  await webphone.methods.call({ number: client });
  await expect.poll(() => toast.mock.calls.length).toBe(1);
  // Lifts the refusal again, so that the next failure can only come from the business numbers.
  await telephony.setRefusal({ userGuid, status: null });

  const businessNumbers = TestBed.inject(BusinessNumbersQuery);
  // Copies the current state and makes it look like a failed load. The call must then reject, and
  // the second toast is its own: one for the 503 and one for this.
  const failed = { ...businessNumbers.getValue(), cached: false, error: new Error('No answer') };
  vi.spyOn(businessNumbers, 'getValue').mockReturnValue(failed);
  await expect(webphone.methods.call({ number: client })).rejects.toThrow('not be loaded');
  expect(toast).toHaveBeenCalledTimes(2);
}, 60_000);

it('rings until the user answers, and answers only once', async () => {
  const webphone = await TestWebphone.open(12);
  const { userGuid } = webphone.session;
  await telephony.placeCall({ userGuid, from: client, businessNumber });
  await expect.poll(() => webphone.isRinging).toBe(true);
  const { callid, target, startedParty } = webphone.active!;
  expect([startedParty?.number, target.number]).toEqual([client, businessNumber]);
  // Two answers at once, as after a double click. Promise.all would fail if either were rejected,
  // so the surplus one has to resolve quietly, and so does the late one below.
  await Promise.all([webphone.methods.answer({ callid }), webphone.methods.answer({ callid })]);
  await webphone.until(callid, ({ connectedDate }) => !!connectedDate);
  expect(webphone.isRinging).toBe(false);
  await webphone.methods.answer({ callid });
  await expect.poll(() => webphone.heardBy(client)).toEqual(['agent']);

  await telephony.placeCall({ userGuid, from: consultant, businessNumber });
  await expect.poll(() => webphone.calls.getCount()).toBe(2);
  // A new incoming call becomes the active one even while another is connected. After the switch
  // back, the end of the waiting call must leave the connected call active.
  expect(webphone.active?.startedParty?.number).toBe(consultant);
  await webphone.methods.switchCalls({ callid });
  expect(webphone.active?.callid).toBe(callid);
  await telephony.leave(consultant);
  await expect.poll(() => webphone.calls.getCount()).toBe(1);
  expect(webphone.active?.callid).toBe(callid);
  await telephony.leave(client);
  await webphone.isIdle();
}, 60_000);

it('consults, switches and merges, and keeps the consultation when the client hangs up', async () => {
  const webphone = await TestWebphone.open(13);
  const { methods } = webphone;
  const { callid } = await webphone.call(client);
  const consult = async () => {
    await methods.consultative({ callid, to: consultant });
    // A consultation has a callid of its own, made from that of the client's call and the suffix
    // '.consultative'.
    return webphone.until(`${callid}.consultative`, ({ connectedDate }) => !!connectedDate);
  };
  const consultation = await consult();
  expect(webphone.active?.callid).toBe(consultation.callid);
  await expect.poll(() => webphone.hears(callid)).toEqual([2]);
  // Both calls share the mute state: muting through the id of the consultation marks the client's
  // call as muted, and unmuting works through the client's id.
  methods.mute(consultation.callid);
  expect(webphone.calls.getEntity(callid)?.isMuted).toBe(true);
  methods.unmute(callid);

  // Refuses one switch. The consultation must then stay active and off hold, and the next two
  // switches lead to the client ([1]) and back to the consultant ([2]).
  const { session } = webphone.calls.getCall(callid)!;
  vi.spyOn(session, 'sendInfo').mockRejectedValueOnce(new Error('refused'));
  await expect(methods.switchCalls()).rejects.toThrow('refused');
  expect(webphone.active).toMatchObject({ callid: consultation.callid, isHold: false });
  await methods.switchCalls();
  await expect.poll(() => webphone.hears(callid)).toEqual([1]);
  await methods.switchCalls();
  await expect.poll(() => webphone.hears(callid)).toEqual([2]);
  await methods.mergeConsultativeCall({ callid: consultation.callid });
  // After the merge the call has both other parties, and one hangup of the client's call ends
  // everything.
  await webphone.until(callid, ({ parties }) => parties.length === 2);
  await expect.poll(() => webphone.hears(callid)).toEqual([1, 2]);
  await methods.hangup({ callid });
  await webphone.isIdle();

  const again = await webphone.call(client);
  await methods.consultative({ callid: again.callid, to: consultant });
  await webphone.until(`${again.callid}.consultative`, ({ connectedDate }) => !!connectedDate);
  await telephony.leave(client);
  // When the client leaves, the consultation takes over the client's callid. It has no parent any
  // more and its startedParty is now the consultant, so waiting for the callid alone would match
  // the old call too.
  const survivor = await webphone.until(
    again.callid,
    ({ parentReferenceId, startedParty }) =>
      parentReferenceId === null && startedParty?.number === consultant,
  );
  await expect.poll(() => webphone.hears(survivor.callid)).toEqual([2]);
  await expect.poll(() => webphone.heardBy(consultant)).toEqual(['agent']);
}, 60_000);
