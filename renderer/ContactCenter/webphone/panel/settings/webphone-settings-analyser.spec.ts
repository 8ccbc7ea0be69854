/*
 * Covers both orders in which opening the microphone and closing the settings can happen, and
 * checks on the track itself that the microphone is released.
 */
import { TestBed } from '@angular/core/testing';
import { fake } from '@core/testing/fake';
import { WebphoneAudioController } from '../../controllers/webphone-audio.controller';
import { MediaDevicesController } from '../../devices/media-devices.controller';
import { WebphoneSettingsAnalyserService } from './webphone-settings-analyser.service';

it('releases the microphone, even if it opens after the settings were closed', async () => {
  const microphone = Promise.withResolvers<MediaStream>();
  const getAudioStream = vi.fn(() => microphone.promise);
  // Each half needs a new instance, because a closed audio context can't be started again.
  const provideMeter = () =>
    TestBed.resetTestingModule()
      .configureTestingModule({
        providers: [
          WebphoneSettingsAnalyserService,
          fake(WebphoneAudioController, { getMicrophoneGain: () => 50 }),
          fake(MediaDevicesController, { getAudioStream }),
        ],
      })
      .inject(WebphoneSettingsAnalyserService);
  // Gives a real stream with a live track, without needing a device.
  const createMicrophone = () => new AudioContext().createMediaStreamDestination().stream;

  const late = createMicrophone();
  const [lateTrack] = late.getTracks();
  const closed = provideMeter();
  // Not awaited yet, because the microphone opens only after `onDestroy` has finished.
  const start = closed.onInit();
  await closed.onDestroy();
  microphone.resolve(late);
  await start;
  expect(lateTrack?.readyState).toBe('ended');

  const stream = createMicrophone();
  const [track] = stream.getTracks();
  getAudioStream.mockResolvedValue(stream);
  const running = provideMeter();
  const level = vi.fn();
  running.$volumeChanged.subscribe(level);
  await running.onInit();
  // Two levels prove that the timer repeats.
  await vi.waitUntil(() => level.mock.calls.length > 1);
  // Shows that it was `onDestroy` that ended the track.
  expect(track?.readyState).toBe('live');
  await running.onDestroy();
  expect(track?.readyState).toBe('ended');
});
