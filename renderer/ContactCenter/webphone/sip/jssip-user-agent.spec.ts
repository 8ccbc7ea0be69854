import { TestSoftphone } from '../testing/test-softphone';
import { telephony } from '../testing/telephony';

const client = '+15551230001';
const consultant = '+15551230002';
const businessNumber = '+15125550100';
const command = { resume: 0, hold: 1, consult: 2, merge: 6, toClient: 8, toConsultant: 9 };

/** Sound takes its time, and listening too. */
const eventually = <T>(read: () => Promise<T>) => expect.poll(read, { timeout: 10_000 });
const open: TestSoftphone[] = [];
const openSoftphone = async (index: number): Promise<TestSoftphone> => {
  const softphone = await TestSoftphone.open(index);
  open.push(softphone);
  return softphone;
};
afterEach(() => Promise.all(open.splice(0).map((softphone) => softphone.close())));

it('calls out, holds, consults and merges, each time heard by whom it should', async () => {
  const agent = await openSoftphone(1);
  const call = agent.dial(client);
  await call.tells('OutgoingCallInProgress', 'MainCallActive');
  await eventually(() => call.hears()).toEqual([1]);
  await eventually(() => call.heardBy(client)).toEqual(['agent']);

  await call.command(command.hold);
  await call.tells('MainCallOnHold');
  await eventually(() => call.hears()).toEqual([]);
  await eventually(() => call.heardBy(client)).toEqual([]);
  await call.command(command.resume);
  await call.tells('MainCallActive');

  await call.command(command.consult, consultant);
  await call.tells('MainCallOnHold', 'DialingConsultativeContact');
  await call.tells('ConsultativeContactIsConnected');
  await eventually(() => call.hears()).toEqual([2]);
  await call.command(command.toClient);
  await call.tells('MainCallActiveWithConsultant');
  await eventually(() => call.hears()).toEqual([1]);

  await call.command(command.merge);
  await call.tells('AddedToMainCall', 'MainCallActive');
  await eventually(() => call.hears()).toEqual([1, 2]);
  await eventually(() => call.heardBy(client)).toEqual([consultant, 'agent']);
}, 60_000);

it('takes a call, refuses to be renegotiated, and hears the client leave', async () => {
  const agent = await openSoftphone(2);
  const { userGuid } = agent.settings;
  const ringing = agent.ring();
  const guid = await telephony.placeCall({ userGuid, from: client, businessNumber });
  const call = await ringing;
  expect(call.session.remoteIdentity.user).toBe(client);
  expect(call.session.localIdentity.displayName).toBe(businessNumber);
  call.session.answer(agent.hum(agent.settings.extension));
  await call.tells('MainCallActive');
  expect(await telephony.reinvite(guid)).toBe(403);
  await eventually(() => call.hears()).toEqual([1]);
  await telephony.leave(client);
  expect(await call.ended).toBe('remote: Terminated');
}, 60_000);

it('lets a supervisor listen, whisper, barge in and take over', async () => {
  const [agent, supervisor] = await Promise.all([openSoftphone(3), openSoftphone(4)]);
  const call = agent.dial(client);
  await call.tells('OutgoingCallInProgress', 'MainCallActive');
  const supervise = async (mode: string) => {
    const supervision = supervisor.dial('000', [
      `X-BV-CallMgmt: ${mode}=${call.guid};nodeId=node-1`,
    ]);
    await supervision.tells('MainCallActive');
    return supervision;
  };

  const listening = await supervise('Spy');
  await eventually(() => listening.hears()).toEqual([1, 4]);
  expect(await call.hears()).toEqual([1]);
  listening.session.terminate();

  const whispering = await supervise('Whisper');
  await call.tells('MainCallPartiesChanged');
  await eventually(() => call.hears()).toEqual([1, 5]);
  expect(await call.heardBy(client)).toEqual(['agent']);
  whispering.session.terminate();

  const bargingIn = await supervise('BargeIn');
  await call.tells('MainCallPartiesChanged', 'MainCallPartiesChanged');
  await eventually(() => call.heardBy(client)).toEqual(['105', 'agent']);
  bargingIn.session.terminate();

  const intercepting = await supervise('Intercept');
  await call.tells('MainCallPartiesChanged', 'Terminated');
  expect(await call.ended).toBe('remote: Terminated');
  await eventually(() => intercepting.hears()).toEqual([1]);
}, 60_000);

it('keeps a call over a lost connection, but not one that only rings', async () => {
  const agent = await openSoftphone(5);
  const { userGuid } = agent.settings;
  const call = agent.dial(client);
  await call.tells('OutgoingCallInProgress', 'MainCallActive');
  const ringing = agent.ring();
  await telephony.placeCall({ userGuid, from: consultant, businessNumber });
  const other = await ringing;

  const registered = agent.next('registered');
  await telephony.dropConnection(userGuid);
  expect(await other.ended).toBe('system: Connection Error');
  await expect(call.command(command.hold)).rejects.toThrow('Connection Error');
  await registered;
  await call.command(command.hold);
  await call.tells('MainCallOnHold');
}, 60_000);

it('changes the microphone during a call, also twice at once, while muted and offline', async () => {
  const agent = await openSoftphone(6);
  const call = agent.dial(client);
  await call.tells('OutgoingCallInProgress', 'MainCallActive');
  const [first, second, third] = [1, 2, 3].map(() => agent.hum('1').getAudioTracks()[0]!);
  await Promise.all([
    call.session.changeMicrophone(first!),
    call.session.changeMicrophone(second!),
  ]);
  await eventually(() => call.heardBy(client)).toEqual(['agent']);

  call.session.mute();
  const disconnected = agent.next('disconnected');
  await telephony.dropConnection(agent.settings.userGuid);
  await disconnected;
  await call.session.changeMicrophone(third!);
  await eventually(() => call.heardBy(client)).toEqual([]);
  call.session.unmute();
  await eventually(() => call.heardBy(client)).toEqual(['agent']);
}, 60_000);

it('tells what a campaign call is about, and how the agent closed it', async () => {
  const agent = await openSoftphone(7);
  const { userGuid, telephony: network } = agent.settings;
  const ringing = agent.ring();
  const campaignName = 'Spring AC tune-up';
  const guid = await telephony.placeCampaignCall({ userGuid, campaignName, record: 3 });
  const call = await ringing;
  const details = { campname: campaignName, campmode: 0, sessid: '3', aa: 2 };
  expect(call.callData).toMatchObject({ callid: guid, details });
  call.session.answer(agent.hum(agent.settings.extension));
  await call.tells('MainCallActive');
  expect(call.messages[0]?.cstate?.wrap_up_required).toBe(true);
  call.session.terminate(486);

  const wrapUp = { Type: 'WrapUpEnd', RequestGuid: guid, WrapUpTimeSec: 3 };
  const contentType = 'application/bv_text';
  agent.userAgent.sendMessage(`sip:wrapup@${network.proxies[0]}`, JSON.stringify(wrapUp), {
    contentType,
  });
  await expect.poll(() => telephony.wrapUps()).toContainEqual(wrapUp);
}, 60_000);

it('hears when the line is refused', async () => {
  const agent = await openSoftphone(8);
  await telephony.setClosed(true);
  const failures: string[] = [];
  const onFailed = (cause: string) => failures.push(cause);
  agent.userAgent.sendMessage(`sip:ping@${agent.settings.telephony.proxies[0]}`, '', { onFailed });
  const refused = agent.next('registrationFailed');
  agent.userAgent.register();
  expect(await refused).toMatchObject({ cause: 'Rejected' });
  expect(failures).toEqual(['SIP Failure Code']);
  await telephony.setClosed(false);
}, 60_000);
