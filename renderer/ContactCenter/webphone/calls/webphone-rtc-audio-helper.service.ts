import { inject, Service } from '@angular/core';
import { Subject } from 'rxjs';
import type { CallAudio } from './call-builders.model';
import { WebphoneCallQuery } from './webphone-call.query';
import { MediaDevicesController } from '../devices/media-devices.controller';

/** Connects the chosen microphone, through a gain stage, with the stream that is sent. */
@Service()
export class WebphoneRtcAudioHelperService {
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly mediaDevicesController = inject(MediaDevicesController);
  private readonly _microphoneLost$ = new Subject<MediaStream>();
  /** Emits a call's outgoing stream when its microphone has been unplugged. */
  readonly microphoneLost$ = this._microphoneLost$.asObservable();

  /** Reuses the audio context and the gain stage of an existing call. */
  async createAudioController({
    callid,
    createMediaStream,
  }: {
    callid?: string;
    createMediaStream: boolean;
  }): Promise<CallAudio> {
    // Read this first: while the microphone opens, the call may end or get another id.
    const call = callid === undefined ? undefined : this.webphoneCallQuery.getEntity(callid);
    const microphone = createMediaStream
      ? await this.mediaDevicesController.getAudioStream()
      : undefined;
    const audioContext = call?.audioContext ?? createAudioContext();
    const gainController = call?.gainController ?? audioContext.createGain();
    if (!microphone) return { audioContext, gainController };
    const source = audioContext.createMediaStreamSource(microphone);
    const destination = audioContext.createMediaStreamDestination();
    source.connect(gainController).connect(destination);
    wake(audioContext); // it is suspended if it was created before the user's first click
    const mediaStream = destination.stream;
    for (const track of microphone.getTracks()) {
      track.addEventListener('ended', () => this._microphoneLost$.next(mediaStream));
    }
    mediaStream.addEventListener('removetrack', () => {
      if (mediaStream.getTracks().length > 0) return;
      for (const track of microphone.getTracks()) track.stop();
      source.disconnect();
      gainController.disconnect(destination);
    });
    return { audioContext, gainController, mediaStream };
  }
}

/**
 * Browsers suspend a context when the computer sleeps or a device fails. The other side would hear
 * nothing.
 */
function createAudioContext(): AudioContext {
  const audioContext = new AudioContext();
  audioContext.addEventListener('statechange', () => wake(audioContext));
  return audioContext;
}

/** A context may be closed, because its call has ended while the microphone opened. */
function wake(audioContext: AudioContext): void {
  const { state } = audioContext;
  if (state !== 'running' && state !== 'closed') void audioContext.resume();
}
