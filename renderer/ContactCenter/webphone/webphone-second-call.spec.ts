/*
 * Checks what the webphone does when another call arrives during a call: which call is active,
 * whom the agent is heard by and whether it still rings. Each test opens a TestWebphone, connects
 * a first call to the client, brings in further callers through ring and then answers through
 * WaitingCallController. The state changes asynchronously, so the tests wait with until or poll
 * before they go on.
 */
import { TestBed } from '@angular/core/testing';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { WebphoneCallMethodsService } from './call-control/webphone-call-methods.service';
import { WaitingCallController } from './controllers/waiting-call.controller';
import { WebphoneAudioController } from './controllers/webphone-audio.controller';
import { RINGTONES } from './state/ringtone.model';
import { heardBy, telephony } from './testing/telephony';
import { TestWebphone } from './testing/test-engine';

const client = '+15125556001';
const consultant = '+15125556002';
const second = '+15125556003';
const third = '+15125556004';
const businessNumber = '+15125550100';

/**
 * Resolves with the callid once the active call belongs to the given caller. The number must
 * differ from that of the call that is active already, or the wait would end at once and return
 * the id of the old call.
 */
const ring = async (webphone: TestWebphone, from: string): Promise<string> => {
  await telephony.placeCall({ userGuid: webphone.session.userGuid, from, businessNumber });
  await vi.waitUntil(() => webphone.active?.startedParty?.number === from, { timeout: 5000 });
  return webphone.active!.callid;
};

it('answers a third call while a second one rings, and lets only its caller hear the agent', async () => {
  const webphone = await TestWebphone.open(30);
  const { methods } = webphone;
  const { callid } = await webphone.call(client);
  await ring(webphone, second);
  const latest = await ring(webphone, third);
  await TestBed.inject(WaitingCallController).holdAndAnswer({ callid: latest });
  await webphone.until(latest, ({ connectedDate }) => !!connectedDate);
  expect(webphone.calls.getEntity(callid)).toMatchObject({ isHold: true, idleDate: null });
  await expect.poll(() => webphone.heardBy(third)).toEqual(['agent']);
  await expect.poll(() => webphone.isRinging).toBe(true); // The second call is still ringing

  // The client and the third caller are connected by now, so the only call without a connectedDate
  // is the second caller's.
  const waiting = webphone.calls.getAll().find((call) => !call.connectedDate)!;
  // Switching is blocked for a moment after the hold.
  await webphone.until(callid, ({ canSwitch }) => canSwitch);
  const { session } = webphone.calls.getCall(latest)!;
  // Only the next sendInfo is refused. The failed switch must leave the latest call active, and
  // the same switch then succeeds because the spy passes later calls on to the real method.
  vi.spyOn(session, 'sendInfo').mockRejectedValueOnce(new Error('refused'));
  await expect(methods.switchCalls({ callid })).rejects.toThrow('refused');
  expect(webphone.active?.callid).toBe(latest);
  await methods.switchCalls({ callid });
  await webphone.until(callid, ({ isHold }) => !isHold);
  await TestBed.inject(WaitingCallController).hangupAndAnswer({ callid: waiting.callid });
  await webphone.until(waiting.callid, ({ connectedDate }) => !!connectedDate);
  expect(webphone.active?.callid).toBe(waiting.callid);
  expect(webphone.isRinging).toBe(false);
  await expect.poll(() => webphone.heardBy(second)).toEqual(['agent']);
  // The switch had made the client's call the active one, so that is the call which
  // hangupAndAnswer ends. The third caller's call was already on hold and stays there.
  expect(webphone.calls.getEntity(callid)).toBeUndefined();
  expect(webphone.calls.getEntity(latest)).toMatchObject({ isHold: true });
}, 60_000);

it('ends a consultation before it answers another call, and keeps the client on hold', async () => {
  const webphone = await TestWebphone.open(31);
  const { methods } = webphone;
  const { callid, guid } = await webphone.call(client);
  await telephony.setHabit({ number: consultant, habit: { kind: 'rings' } });
  await methods.consultative({ callid, to: consultant });
  // The condition accepts any state, so this waits only until the consultation exists. The
  // consultant's phone just rings, so waiting for a connectedDate would not work here.
  await webphone.until(`${callid}.consultative`, () => true);
  const waiting = await ring(webphone, second);
  // The consultation ends, because a call that is still being dialled can't be put on hold.
  await TestBed.inject(WaitingCallController).holdAndAnswer({ callid: waiting });
  await webphone.until(waiting, ({ connectedDate }) => !!connectedDate);
  expect(webphone.calls.getEntity(callid)).toMatchObject({ isHold: true });
  await expect.poll(() => webphone.heardBy(second)).toEqual(['agent']);
  expect(webphone.calls.getAll().map((call) => call.callid)).toEqual([callid, waiting]);
  await expect.poll(() => heardBy(guid!, client)).toEqual([]);
}, 60_000);

it('keeps ringing after a change of the ring, and when the active call can’t be put on hold', async () => {
  const webphone = await TestWebphone.open(36);
  const { callid } = await webphone.call(client);
  const waiting = await ring(webphone, second);
  await expect.poll(() => webphone.isRinging).toBe(true);
  await TestBed.inject(WebphoneAudioController).setRing(RINGTONES.at(-1)!);
  await expect.poll(() => webphone.isRinging).toBe(true);

  // The platform accepts the command, but does nothing.
  vi.spyOn(TestBed.inject(WebphoneCallMethodsService), 'hold').mockResolvedValue();
  const toast = vi.spyOn(TestBed.inject(ToastNotificationsService), 'openError');
  // With hold replaced by a function that does nothing, the call never reaches the hold state. The
  // controller must give up with a timeout and show one toast, and the waiting call must go on
  // ringing unanswered.
  await expect(
    TestBed.inject(WaitingCallController).holdAndAnswer({ callid: waiting }),
  ).rejects.toThrow('Timeout');
  expect(toast).toHaveBeenCalledExactlyOnceWith(
    'The call could not be put on hold. Please try again.',
  );
  expect(webphone.isRinging).toBe(true);
  await webphone.methods.hangup({ callid });
}, 60_000);
