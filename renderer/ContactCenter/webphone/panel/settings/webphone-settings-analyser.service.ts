/*
 * Turns the sound of the chosen microphone into a stream of levels. `onInit` connects the
 * microphone to an analyser node, and a timer then reads the spectrum and emits one level per
 * reading. `onDestroy` ends all of this, and may be called while `onInit` still waits for the
 * microphone.
 */
import { inject, Service } from '@angular/core';
import { Subject } from 'rxjs';
import { WebphoneAudioController } from '../../controllers/webphone-audio.controller';
import { MediaDevicesController } from '../../devices/media-devices.controller';
import { releaseMediaStream } from '../../devices/media-stream.model';
import { measureLevel, type MicrophoneLevel } from './microphone-level.model';

/**
 * Gives about 23 measurements a second (1000 / 43).
 */
const sampleMs = 43;

/** Opens the chosen microphone and measures its volume. Can't be reused after `onDestroy`. */
@Service({ autoProvided: false })
export class WebphoneSettingsAnalyserService {
  private readonly mediaDevicesController = inject(MediaDevicesController);
  private readonly webphoneAudioController = inject(WebphoneAudioController);
  private readonly audioContext = new AudioContext();
  private readonly analyser = new AnalyserNode(this.audioContext, {
    fftSize: 1024,
    smoothingTimeConstant: 0.8,
  });
  /**
   * Holds 512 values, half of `fftSize`. Each measurement overwrites the same array.
   */
  private readonly magnitudes = new Uint8Array(this.analyser.frequencyBinCount);
  private mediaStream: MediaStream | null = null;
  private sampleTimer?: ReturnType<typeof setInterval>;

  private readonly _volumeChanged$ = new Subject<MicrophoneLevel>();
  readonly $volumeChanged = this._volumeChanged$.asObservable();

  async onInit(): Promise<void> {
    const mediaStream = await this.mediaDevicesController.getAudioStream();
    if (this.audioContext.state === 'closed') {
      releaseMediaStream(mediaStream); // The user closed the settings before the microphone opened
      return;
    }
    this.mediaStream = mediaStream;
    new MediaStreamAudioSourceNode(this.audioContext, { mediaStream }).connect(this.analyser);
    this.sampleTimer = setInterval(() => this.measure(), sampleMs);
  }

  async onDestroy(): Promise<void> {
    // Closing comes first. If the microphone opens while this waits, `onInit` still stores the
    // stream and starts the timer, and the lines below then clean up both.
    await this.audioContext.close();
    clearInterval(this.sampleTimer);
    if (this.mediaStream) releaseMediaStream(this.mediaStream);
  }

  private measure(): void {
    this.analyser.getByteFrequencyData(this.magnitudes);
    // Read anew each time, so moving the slider affects the next measurement.
    const gain = this.webphoneAudioController.getMicrophoneGain();
    this._volumeChanged$.next(measureLevel(this.magnitudes, gain));
  }
}
