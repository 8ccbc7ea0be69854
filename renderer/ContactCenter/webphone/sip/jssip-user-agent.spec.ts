/*
 * Tests the user agent with calls on a test telephony platform, including who hears whom. Each
 * test opens softphones under indexes that no other test uses, performs a step, waits for the
 * platform's messages about it and then checks the audio. Promises for expected events are created
 * before the step that causes them, so that the event can't be missed. Audio is mostly polled,
 * because it changes a little later than the messages arrive.
 */
import { sleep } from '@core/utils/async-utils.model';
import type { SipFailure } from './sip.model';
import { TestSoftphone } from '../testing/test-softphone';
import { telephony } from '../testing/telephony';

const client = '+15551230001';
const consultant = '+15551230002';
const businessNumber = '+15125550100';
/**
 * Codes for `call.command`. With `consult`, the number to dial is passed as well.
 */
const command = { resume: 0, hold: 1, consult: 2, merge: 6, toClient: 8, toConsultant: 9 };

const open: TestSoftphone[] = [];
const openSoftphone = async (index: number): Promise<TestSoftphone> => {
  const softphone = await TestSoftphone.open(index);
  open.push(softphone);
  return softphone;
};
// `splice(0)` also empties the list, so a softphone isn't closed again after the next test.
afterEach(() => Promise.all(open.splice(0).map((softphone) => softphone.close())));

it('dials, holds, consults and merges, and the right people hear each other', async () => {
  const agent = await openSoftphone(1);
  const call = agent.dial(client);
  await call.receives('OutgoingCallInProgress', 'MainCallActive');
  // In these lists, 1 stands for the client and 2 for the consultant.
  await expect.poll(() => call.hears()).toEqual([1]);
  await expect.poll(() => call.heardBy(client)).toEqual(['agent']);

  await call.command(command.hold);
  await call.receives('MainCallOnHold');
  // Hold must silence both directions.
  await expect.poll(() => call.hears()).toEqual([]);
  await expect.poll(() => call.heardBy(client)).toEqual([]);
  await call.command(command.resume);
  await call.receives('MainCallActive');

  await call.command(command.consult, consultant);
  await call.receives('MainCallOnHold', 'DialingConsultativeContact');
  await call.receives('ConsultativeContactIsConnected');
  // The client is still on hold, so only the consultant is heard.
  await expect.poll(() => call.hears()).toEqual([2]);
  await call.command(command.toClient);
  await call.receives('MainCallActiveWithConsultant');
  // Switching back to the client silences the consultant without ending the consultation, so the
  // two can still be merged.
  await expect.poll(() => call.hears()).toEqual([1]);

  await call.command(command.merge);
  await call.receives('AddedToMainCall', 'MainCallActive');
  await expect.poll(() => call.hears()).toEqual([1, 2]);
  await expect.poll(() => call.heardBy(client)).toEqual([consultant, 'agent']);
}, 60_000);

it('answers a call, rejects a renegotiation, and ends when the client hangs up', async () => {
  const agent = await openSoftphone(2);
  const { userGuid } = agent.settings;
  const ringing = agent.ring();
  const guid = await telephony.placeCall({ userGuid, from: client, businessNumber });
  const call = await ringing;
  expect(call.session.remoteIdentity.user).toBe(client);
  // The dialed business number arrives as the display name of the local identity.
  expect(call.session.localIdentity.displayName).toBe(businessNumber);
  call.session.answer(agent.hum(agent.settings.extension));
  await call.receives('MainCallActive');
  // The softphone refuses the platform's new offer with 403, and the audio must continue as
  // before.
  expect(await telephony.reinvite(guid)).toBe(403);
  await expect.poll(() => call.hears()).toEqual([1]);
  await telephony.leave(client);
  // The text consists of the originator and the cause from the `ended` event.
  expect(await call.ended).toBe('remote: Terminated');
}, 60_000);

it('lets a supervisor listen, whisper, barge in and take over', async () => {
  const [agent, supervisor] = await Promise.all([openSoftphone(3), openSoftphone(4)]);
  const call = agent.dial(client);
  await call.receives('OutgoingCallInProgress', 'MainCallActive');
  // A supervisor joins by dialing a fixed target. The header carries the mode and the guid of the
  // agent's call, as in "Spy=<guid>;nodeId=node-1".
  const supervise = async (mode: string) => {
    const supervision = supervisor.dial('000', [
      `X-BV-CallMgmt: ${mode}=${call.guid};nodeId=node-1`,
    ]);
    await supervision.receives('MainCallActive');
    return supervision;
  };

  const listening = await supervise('Spy');
  // The listening supervisor hears both the client (1) and the agent (4), but the agent must not
  // hear the supervisor.
  await expect.poll(() => listening.hears()).toEqual([1, 4]);
  expect(await call.hears()).toEqual([1]);
  listening.session.terminate();

  const whispering = await supervise('Whisper');
  await call.receives('MainCallPartiesChanged');
  // The agent now hears the supervisor (5) as well, while the client still hears only the agent.
  await expect.poll(() => call.hears()).toEqual([1, 5]);
  expect(await call.heardBy(client)).toEqual(['agent']);
  whispering.session.terminate();

  const bargingIn = await supervise('BargeIn');
  // Two changes are expected: the whispering supervisor leaves, then the supervisor joins again to
  // barge in.
  await call.receives('MainCallPartiesChanged', 'MainCallPartiesChanged');
  await expect.poll(() => call.heardBy(client)).toEqual(['105', 'agent']);
  bargingIn.session.terminate();

  const intercepting = await supervise('Intercept');
  // Taking over removes the agent, whose call ends, and leaves the supervisor alone with the
  // client.
  await call.receives('MainCallPartiesChanged', 'Terminated');
  expect(await call.ended).toBe('remote: Terminated');
  await expect.poll(() => intercepting.hears()).toEqual([1]);
}, 60_000);

it('keeps an answered call when the connection is lost, but not a ringing one', async () => {
  const agent = await openSoftphone(5);
  const { userGuid } = agent.settings;
  const call = agent.dial(client);
  await call.receives('OutgoingCallInProgress', 'MainCallActive');
  const ringing = agent.ring();
  await telephony.placeCall({ userGuid, from: consultant, businessNumber });
  const other = await ringing;

  const registered = agent.next('registered');
  await telephony.dropConnection(userGuid);
  // The originator is `system` because the session reports this end itself, without a message from
  // the platform.
  expect(await other.ended).toBe('system: Connection Error');
  // The command fails, but the answered call must survive, which the second hold below proves.
  await expect(call.command(command.hold)).rejects.toThrow('Connection Error');
  await registered;
  await call.command(command.hold);
  await call.receives('MainCallOnHold');
}, 60_000);

it('changes the microphone during a call, even twice at once, while muted and offline', async () => {
  const agent = await openSoftphone(6);
  const call = agent.dial(client);
  await call.receives('OutgoingCallInProgress', 'MainCallActive');
  const [first, second, third] = [1, 2, 3].map(() => agent.hum('1').getAudioTracks()[0]!);
  // Both changes start without waiting, so this fails if their offers overlap.
  await Promise.all([
    call.session.changeMicrophone(first!),
    call.session.changeMicrophone(second!),
  ]);
  await expect.poll(() => call.heardBy(client)).toEqual(['agent']);

  call.session.mute();
  const disconnected = agent.next('disconnected');
  await telephony.dropConnection(agent.settings.userGuid);
  await disconnected;
  // Resolves although the connection is down, because only the track is replaced and no offer is
  // sent.
  await call.session.changeMicrophone(third!);
  // The new track must take over the mute state, or the client would suddenly hear a muted agent.
  await expect.poll(() => call.heardBy(client)).toEqual([]);
  call.session.unmute();
  await expect.poll(() => call.heardBy(client)).toEqual(['agent']);
}, 60_000);

it('receives the details of a campaign call, and sends its outcome', async () => {
  const agent = await openSoftphone(7);
  const { userGuid, telephony: network } = agent.settings;
  const ringing = agent.ring();
  const campaignName = 'Spring AC tune-up';
  const guid = await telephony.placeCampaignCall({ userGuid, campaignName, record: 3 });
  const call = await ringing;
  const details = { campname: campaignName, campmode: 0, sessid: '3', aa: 2 };
  // Compares only the listed properties, so the call data may contain more.
  expect(call.callData).toMatchObject({ callid: guid, details });
  call.session.answer(agent.hum(agent.settings.extension));
  await call.receives('MainCallActive');
  expect(call.messages[0]?.cstate?.wrap_up_required).toBe(true);
  call.session.terminate(486);

  const wrapUp = { Type: 'WrapUpEnd', RequestGuid: guid, WrapUpTimeSec: 3 };
  const contentType = 'application/bv_text';
  // The outcome is sent outside the call, which has already been terminated. `RequestGuid` links
  // it to that call.
  agent.userAgent.sendMessage(`sip:wrapup@${network.proxies[0]}`, JSON.stringify(wrapUp), {
    contentType,
  });
  await expect.poll(() => telephony.wrapUps()).toContainEqual(wrapUp);
}, 60_000);

it('gives up a refused registration only for a wrong password and without a running call', async () => {
  const agent = await openSoftphone(8);
  const { userGuid } = agent.settings;
  // A status of null lifts the refusal.
  const refuse = (status: number | null) => telephony.setRefusal({ userGuid, status });
  await refuse(503);
  const busy = agent.next('registrationRefused');
  agent.userAgent.register();
  // 503 doesn't concern the password, so the user agent keeps trying.
  expect(await busy).toMatchObject({ status: 503, isFinal: false });
  const back = agent.next('registered');
  await refuse(null);
  // Nothing calls `register` here. The retry timer does, after a first pause of 2 seconds, and
  // success resets that pause.
  await back;

  const call = agent.dial(client);
  await call.receives('OutgoingCallInProgress', 'MainCallActive');
  await refuse(403);
  const refused = agent.next('registrationRefused');
  agent.userAgent.register();
  // 403 would be final, but the running call still counts as a session, so another attempt is
  // scheduled.
  expect(await refused).toMatchObject({ status: 403, isFinal: false });
  const refusedAgain = agent.next('registrationRefused');
  // The call ends during the 2-second pause. The retry is then refused with no session left, which
  // makes the same status final.
  call.session.terminate();
  expect(await refusedAgain).toMatchObject({ status: 403, isFinal: true });
  await refuse(null);
}, 60_000);

it('reconnects when requests stay unanswered, and keeps the running call', async () => {
  const agent = await openSoftphone(9);
  const { userGuid, telephony: network } = agent.settings;
  const call = agent.dial(client);
  await call.receives('OutgoingCallInProgress', 'MainCallActive');
  // The connection stays open but nothing is answered, so only a waiting time can reveal the
  // problem.
  await telephony.silenceConnection(userGuid);
  const registered = agent.next('registered');
  const failures: SipFailure[] = [];
  const onFailed = (failure: SipFailure) => failures.push(failure);
  // After 1000 ms without an answer, the user agent closes the socket. The message then fails
  // without a response, hence the null status below.
  agent.userAgent.sendMessage(`sip:ping@${network.proxies[0]}`, '', { maxWaitMs: 1000, onFailed });
  await registered;
  expect(failures).toEqual([{ status: null }]);
  // The audio doesn't use the signaling connection, so it continues during the reconnection.
  await expect.poll(() => call.heardBy(client)).toEqual(['agent']);
  await call.command(command.hold);
  await call.receives('MainCallOnHold');
}, 60_000);

it('registers again when the platform has lost the registration', async () => {
  const agent = await openSoftphone(36);
  const { userGuid } = agent.settings;
  await telephony.forgetRegistration(userGuid);
  // The refused call is what tells the softphone that its registration is gone, and makes it
  // register again.
  expect(await agent.dial(client).ended).toBe('remote: Rejected');
  const ringing = agent.ring().then(() => true);
  // Places a new call on each attempt, because one placed before the registration is back doesn't
  // reach the softphone. The result is true once it rings, or undefined after 500 ms.
  const isReached = async () => {
    await telephony.placeCall({ userGuid, from: consultant, businessNumber });
    return Promise.race([ringing, sleep(500)]);
  };
  await vi.waitUntil(isReached, { timeout: 8000 });
}, 60_000);

it('ends a call if the connection breaks while the user is answering', async () => {
  const agent = await openSoftphone(37);
  const { userGuid } = agent.settings;
  const ringing = agent.ring();
  await telephony.placeCall({ userGuid, from: client, businessNumber });
  const call = await ringing;
  const disconnected = agent.next('disconnected');
  // Keeps the real method, so that the delayed call can still apply the offer.
  const describe = RTCPeerConnection.prototype.setRemoteDescription;
  const slow = vi.spyOn(RTCPeerConnection.prototype, 'setRemoteDescription');
  // Holds back the first remote description until the connection is lost. The user has then
  // answered, but the call isn't accepted yet.
  slow.mockImplementationOnce(async function (this: RTCPeerConnection, offer) {
    await disconnected;
    await Reflect.apply(describe, this, [offer]);
  });
  call.session.answer(agent.hum(agent.settings.extension));
  await telephony.dropConnection(userGuid);
  // Such a call counts as unanswered, so it must end instead of staying open without a connection.
  expect(await call.ended).toBe('system: Connection Error');
}, 60_000);
