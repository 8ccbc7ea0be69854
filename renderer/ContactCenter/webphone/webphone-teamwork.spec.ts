/*
 * Covers calls that involve more than the agent and one client: transfers, supervision of a
 * colleague, campaign calls with an outcome to send, and a lost connection. The tests drive the
 * webphone through its methods and controllers, while telephony and TestSoftphone play the other
 * side. Values such as callid, guid or mediaStream are read before the step that changes or ends
 * the call, because later checks compare against them.
 */
import { TestBed } from '@angular/core/testing';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { CampaignsQuery } from '@data/campaigns/campaigns.query';
import type { SessionSupervisionMode } from '@core/realtime/interaction-event.model';
import { TdncCampaignController } from '@data/tdnc/tdnc-campaign.controller';
import { firstValueFrom } from 'rxjs';
import { WebphoneCampaignController } from './controllers/webphone-campaign.controller';
import { MediaDevicesController } from './devices/media-devices.controller';
import type { MediaDevice } from './devices/media-device.model';
import { MediaDevicesStateInternalService } from './devices/media-devices.store';
import { MediaDevicesStateQuery } from './devices/media-devices-state.query';
import { telephony } from './testing/telephony';
import { WebphoneStateQuery } from './state/webphone-state.query';
import { TestSoftphone } from './testing/test-softphone';
import { TestWebphone } from './testing/test-engine';

const client = '+15125558001';

/**
 * Registers the closing of the softphone with the running test, so it is closed even when an
 * expectation fails. It must therefore be called from inside a test.
 */
async function openColleague(index: number): Promise<TestSoftphone> {
  const colleague = await TestSoftphone.open(index);
  onTestFinished(() => colleague.close());
  return colleague;
}

it('transfers a call to a colleague who answers, and keeps it if nobody answers', async () => {
  const colleague = await openColleague(21);
  const webphone = await TestWebphone.open(20);
  const { callid } = await webphone.call(client);
  await telephony.setHabit({ number: '+15125558009', habit: { kind: 'busy' } });
  const error = vi.spyOn(TestBed.inject(ToastNotificationsService), 'openError');
  // A busy number doesn't make transfer reject. The failure is reported afterwards by a toast,
  // which is why the toast is polled, and isTransferring must be false again so that the agent can
  // go on with the call.
  await webphone.methods.transfer({ callid, to: '+15125558009' });
  await expect.poll(() => error.mock.calls).toEqual([['The call could not be transferred.']]);
  expect(webphone.active?.isTransferring).toBe(false);
  const information = vi.spyOn(TestBed.inject(ToastNotificationsService), 'openInfo');
  await webphone.methods.consultative({ callid, to: '+15125558009' });
  await expect
    .poll(() => information.mock.lastCall)
    .toEqual(['+1 512 555 8009 is busy or declined your call.']);
  // The failed consultation had put the client on hold. The next transfer is tried only after the
  // client is back.
  await webphone.until(callid, ({ isHold }) => !isHold);
  // The client is already a party of this call, so this transfer is rejected directly instead of
  // being reported by a toast alone.
  await expect(webphone.methods.transfer({ callid, to: client })).rejects.toThrow(
    'Number is in call',
  );

  // Starts to wait for the incoming call before the transfer and awaits it afterwards, so that a
  // call which arrives while transfer is still running is not missed.
  const ringing = colleague.ring();
  await webphone.methods.transfer({ callid, to: colleague.settings.extension });
  const taken = await ringing;
  // While the colleague's phone rings, the agent still has the call, marked as transferring. It
  // goes away only after the colleague has answered.
  expect(webphone.active).toMatchObject({ callid, isTransferring: true });
  taken.session.answer(colleague.hum(colleague.settings.extension));
  await webphone.isIdle();
  await expect.poll(() => taken.hears()).toEqual([1]);
}, 60_000);

it('supervises a colleague in one mode after the other, and finally intercepts the call', async () => {
  const colleague = await openColleague(23);
  const webphone = await TestWebphone.open(0);
  const supervised = colleague.dial(client);
  // Both events must have arrived before the guid is read, because supervision refers to the
  // colleague's call by that guid.
  await supervised.receives('OutgoingCallInProgress', 'MainCallActive');
  const { guid } = supervised;
  const supervise = (command: SessionSupervisionMode) =>
    webphone.methods.superviseCall({ guid, command, telNodeId: 'node-1' });

  await supervise('Spy');
  await expect.poll(() => webphone.active?.isCallControlEnabled).toBe(false);
  await expect.poll(() => webphone.hears(webphone.active!.callid)).toEqual([1, 4]);
  // Remembers the audio element of the first mode, to check below that a change of mode keeps it.
  const { audioElement, callid } = webphone.active!;
  // Muting before the mode changes shows that the mute outlasts them: after BargeIn and Whisper
  // the colleague still hears only the client. The supervisor, extension 101, is heard only after
  // unmute.
  webphone.methods.mute(callid);
  await supervise('BargeIn'); // The user clicks the wrong button first
  await supervise('Whisper');
  await supervised.receives('MainCallPartiesChanged');
  expect(webphone.active).toMatchObject({ audioElement, isMuted: true });
  expect(await supervised.heardBy('agent')).toEqual([client]);
  webphone.methods.unmute(webphone.active!.callid);
  // The comparison depends on the order. Sorted as strings, '+15125558001' comes before '101',
  // because '+' precedes the digits.
  await expect.poll(() => supervised.heardBy('agent')).toEqual([client, '101'].sort());

  await supervise('Intercept');
  // Intercepting takes the call away from the colleague, whose session is ended from the remote
  // side. The supervisor gets the call controls that were disabled while spying, and the client
  // now hears the supervisor.
  expect(await supervised.ended).toBe('remote: Terminated');
  await expect.poll(() => webphone.active?.isCallControlEnabled).toBe(true);
  await expect.poll(() => webphone.heardBy(client)).toEqual(['agent']);
}, 60_000);

it('answers a campaign call automatically, and sends its outcome even after the connection was lost', async () => {
  const webphone = await TestWebphone.open(24);
  const { userGuid } = webphone.session;
  const call = { userGuid, campaignName: 'Spring AC tune-up', record: 5 };
  // The guid identifies the call later, when the delivered outcome is looked up among the
  // wrap-ups.
  const guid = await telephony.placeCampaignCall(call);
  await expect.poll(() => webphone.active?.campaign).toMatchObject({ wrapUpRequired: true });
  const { callid, startedParty, campaign } = webphone.active!;
  const record = await firstValueFrom(webphone.calls.selectCallCampaignSession(callid));
  expect(record?.phoneNumbers).toContain(startedParty!.number);
  // When the client leaves, the call isn't removed. It stays in the wrapup status until its
  // outcome is confirmed.
  await telephony.leave(startedParty!.number);
  await webphone.until(callid, (ended) => ended.campaign?.status === 'wrapup');

  const settings$ = TestBed.inject(CampaignsQuery).selectEntity(campaign!.id, {
    preventReload: false,
  });
  const { dispositionAssignments } = (await firstValueFrom(settings$))!.dialerSettings;
  const outcomes = Object.entries(dispositionAssignments ?? {});
  // Takes the key of the first assignment whose result code is 'Final'. The outcome expected at
  // the end has Final: true for this reason.
  const [disposition = ''] = outcomes.find(([, { resultCode }]) => resultCode === 'Final') ?? [];
  const controller = TestBed.inject(WebphoneCampaignController);
  await controller.setAgentDisposition(callid, disposition);
  controller.updateDoNotCallData(callid, true);
  const doNotCall = vi.spyOn(TestBed.inject(TdncCampaignController), 'addNumberToTdnc');
  // The outcome is confirmed only after the connection is known to be lost, so that sending it has
  // to cope with that.
  await telephony.dropConnection(userGuid);
  await expect.poll(() => webphone.banner).toBe('connection');
  const { userAgent } = TestBed.inject(WebphoneStateQuery);
  const send = vi.spyOn(userAgent!, 'sendMessage');
  // Queues two failures, the first with status null and the second with 503. From the third
  // message on, the spy calls the real sendMessage.
  for (const status of [null, 503]) {
    send.mockImplementationOnce((_target, _body, options) => options?.onFailed?.({ status }));
  }
  await controller.confirmCall(callid);
  // The webphone becomes idle without waiting for the delivery: the first two attempts are bound
  // to fail, and the loop below still has to see them.
  await webphone.isIdle();
  // Each round waits for one more attempt and then drops the connection again. After attempt 1
  // (null) and attempt 2 (503), only a third attempt can deliver the outcome that is checked
  // below.
  for (const attempts of [1, 2]) {
    await expect.poll(() => send.mock.calls.length).toBe(attempts);
    await telephony.dropConnection(userGuid);
  }
  expect(doNotCall).toHaveBeenCalledWith(campaign!.id, startedParty!.number);
  expect(doNotCall).toHaveResolved();
  const outcome = { RequestGuid: guid, AgentDisposition: disposition, Final: true };
  await expect.poll(() => telephony.wrapUps()).toContainEqual(expect.objectContaining(outcome));
  expect(webphone.banner).toBeUndefined();
}, 60_000);

it('asks for an outcome if the client hangs up during a consultation', async () => {
  const webphone = await TestWebphone.open(34);
  const { userGuid } = webphone.session;
  const guid = await telephony.placeCampaignCall({
    userGuid,
    campaignName: 'Spring AC tune-up',
    record: 6,
  });
  await expect.poll(() => webphone.active?.campaign).toMatchObject({ wrapUpRequired: true });
  const { callid, startedParty } = webphone.active!;
  await webphone.methods.consultative({ callid, to: '+15125558002' });
  await webphone.until(`${callid}.consultative`, ({ connectedDate }) => !!connectedDate);
  await telephony.leave(startedParty!.number);
  // The consultation and the client's call become one call, which keeps the original callid
  // although the agent now talks to the consultant.
  await expect.poll(() => webphone.calls.getCount()).toBe(1);
  await expect.poll(() => webphone.hears(callid)).toEqual([2]);

  await webphone.methods.hangup({ callid });
  const ended = await webphone.until(callid, ({ campaign }) => campaign?.status === 'wrapup');
  // The outcome belongs to the campaign's client, so the ended call must show the original guid
  // and the client's number again, not those of the consultant.
  expect(ended).toMatchObject({ guid, startedParty: { number: startedParty!.number } });
  expect(ended.mediaStream).toBeNull(); // The microphone has been released
  await TestBed.inject(WebphoneCampaignController).confirmCall(callid);
}, 60_000);

it('keeps a call when the connection is lost, and can then change the microphone', async () => {
  const webphone = await TestWebphone.open(25);
  const { callid, mediaStream } = await webphone.call(client);
  await telephony.dropConnection(webphone.session.userGuid);
  await expect.poll(() => webphone.banner).toBe('connection');
  const toast = vi.spyOn(TestBed.inject(ToastNotificationsService), 'openError');
  await expect(webphone.methods.toggleHold(callid)).rejects.toThrow('Webphone uninitialized');
  // The refused hold shows exactly one toast and must not leave the call blocked, so canSwitch is
  // still true.
  expect(toast).toHaveBeenCalledOnce();
  expect(webphone.active?.canSwitch).toBe(true);
  // The banner disappears once the connection is back. The microphone is changed only then.
  await expect.poll(() => webphone.banner).toBeUndefined();

  const { mediaDevices, audioInputDevice } = TestBed.inject(MediaDevicesStateQuery).getValue();
  // Needs a second microphone in the test environment, since the one in use is excluded.
  const other = mediaDevices.find(
    ({ kind, deviceId }) => kind === 'audioinput' && deviceId !== audioInputDevice?.deviceId,
  );
  TestBed.inject(MediaDevicesController).updateMediaDevice('audioinput', other!);
  // Compares the streams by identity: a new microphone means a new MediaStream object, and the old
  // one must be left without tracks.
  await webphone.until(callid, (call) => call.mediaStream !== mediaStream);
  expect(mediaStream!.getTracks()).toEqual([]);

  const replaced = webphone.active!.mediaStream;
  // Changes only the label, so 'Mic' would become 'Mic (replaced)' with the same deviceId. That
  // alone must make the call take a new stream.
  const rename = (device: MediaDevice) => ({ ...device, label: `${device.label} (replaced)` });
  TestBed.inject(MediaDevicesStateInternalService).updateMediaDevices(mediaDevices.map(rename));
  await webphone.until(callid, (call) => call.mediaStream !== replaced);
  await expect.poll(() => webphone.heardBy(client)).toEqual(['agent']);
}, 60_000);
