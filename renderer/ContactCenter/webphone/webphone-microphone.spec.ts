/*
 * Checks how the softphone copes with a microphone that hangs, is in use, disappears or opens too
 * late. The tests put failures into getUserMedia through spies and let the other requests reach
 * the browser. The first three use a real call in the local cloud and ask whether the client hears
 * the agent; the last needs only fake timers and a fake stream.
 */
import { TestBed } from '@angular/core/testing';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { MediaDevicesController } from './devices/media-devices.controller';
import { MediaDevicesStateQuery } from './devices/media-devices-state.query';
import { telephony } from './testing/telephony';
import { TestWebphone } from './testing/test-engine';

const client = '+15125559001';
const businessNumber = '+15125550100';
// Without this, a spy on getUserMedia would also affect the next test.
afterEach(() => void vi.restoreAllMocks());

it('answers with a newly chosen microphone if the first one never opens', async () => {
  const webphone = await TestWebphone.open(32);
  const { userGuid } = webphone.session;
  await telephony.placeCall({ userGuid, from: client, businessNumber });
  await vi.waitUntil(() => webphone.active, { timeout: 8000 });
  const { callid } = webphone.active!;
  const { mediaDevices, audioInputDevice } = TestBed.inject(MediaDevicesStateQuery).getValue();
  // The browser must offer a second audio input for this test.
  const other = mediaDevices.find(
    ({ kind, deviceId }) => kind === 'audioinput' && deviceId !== audioInputDevice?.deviceId,
  )!;
  const open = vi.spyOn(navigator.mediaDevices, 'getUserMedia');
  // Only the first request hangs. Later ones pass through the spy to the browser.
  open.mockReturnValueOnce(new Promise(() => {}));
  // Not awaited yet, because it cannot finish until another microphone has been chosen.
  const answer = webphone.methods.answer({ callid });
  // The device must change while the first request is pending. If it changed earlier, that request
  // would already ask for the new one.
  await vi.waitUntil(() => open.mock.calls.length === 1, { timeout: 8000 });
  TestBed.inject(MediaDevicesController).updateMediaDevice('audioinput', other);
  await answer;
  // Check which device was opened, because the browser may not choose the requested one.
  const microphone = await open.mock.results.at(-1)!.value;
  expect(microphone.getAudioTracks()[0]?.getSettings().deviceId).toBe(other.deviceId);
  await expect.poll(() => webphone.heardBy(client)).toEqual(['agent']);
}, 60_000);

it('shows an error if the microphone is in use, and lets the user try again', async () => {
  const webphone = await TestWebphone.open(35);
  const { userGuid } = webphone.session;
  const toast = vi.spyOn(TestBed.inject(ToastNotificationsService), 'openDefaultError');
  const open = vi.spyOn(navigator.mediaDevices, 'getUserMedia');
  const inUse = new DOMException('In use', 'NotReadableError');
  // Rejects every request, so trying a different microphone does not help either.
  open.mockRejectedValue(inUse);
  await expect(webphone.methods.call({ number: client })).rejects.toThrow('In use');
  await telephony.placeCall({ userGuid, from: client, businessNumber });
  const { callid } = await vi.waitUntil(() => webphone.active, { timeout: 8000 });
  await expect(webphone.methods.answer({ callid })).rejects.toThrow('In use');
  // One message for the failed outgoing call and one for the failed answer.
  expect(toast).toHaveBeenCalledTimes(2);
  // Brings back the browser's function, so that the next spy rejects one request and passes the
  // following ones on.
  open.mockRestore();
  // Only the chosen microphone is still in use.
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockRejectedValueOnce(inUse);
  // The failed attempt has not ended the call, so the same callid can still be answered.
  await webphone.methods.answer({ callid });
  await expect.poll(() => webphone.heardBy(client)).toEqual(['agent']);
}, 60_000);

it('lets the client hear the agent again after the headset was unplugged or the audio was suspended', async () => {
  const webphone = await TestWebphone.open(33);
  // This spy only records. Its first result is the promise of the stream that the call uses.
  const open = vi.spyOn(navigator.mediaDevices, 'getUserMedia');
  const { callid, mediaStream, audioContext } = await webphone.call(client);
  await expect.poll(() => webphone.heardBy(client)).toEqual(['agent']);
  const microphone = await open.mock.results[0]!.value;
  // The first attempt to reopen fails, so the softphone has to try more than once.
  open.mockRejectedValueOnce(new DOMException('It is not back yet', 'NotFoundError'));
  for (const track of microphone.getTracks()) {
    // stop() alone fires no 'ended' event, so the next line sends it by hand.
    track.stop();
    track.dispatchEvent(new Event('ended')); // Browsers do this when a device is unplugged
  }
  // A different stream in the call shows that the microphone has been replaced.
  await webphone.until(callid, (call) => call.mediaStream !== mediaStream);
  await audioContext.suspend();
  // The test does not resume the context itself, so the softphone must do it.
  await expect.poll(() => audioContext.state).toBe('running');
  await expect.poll(() => webphone.heardBy(client)).toEqual(['agent']);
}, 60_000);

it('gives up a microphone that does not open in time, and stops it if it opens later', async () => {
  const track = { stop: vi.fn() };
  const late = Promise.withResolvers<MediaStream>();
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockReturnValueOnce(late.promise);
  // The fake clock must be in place before getAudioStream sets its time limit.
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const opening = TestBed.inject(MediaDevicesController).getAudioStream({ audio: true });
  // Attach the expectation before the clock moves. Otherwise the promise would reject with no
  // handler.
  const refused = expect(opening).rejects.toThrow('The microphone does not open');
  await vi.advanceTimersByTimeAsync(20_000);
  await refused;
  late.resolve({ getTracks: () => [track] } as unknown as MediaStream);
  // Moves no time, but lets the promise callbacks run that stop the late stream.
  await vi.advanceTimersByTimeAsync(0);
  expect(track.stop).toHaveBeenCalledOnce();
});
