import { inject, Service } from '@angular/core';
import { Subject } from 'rxjs';
import type { CallAudio } from './call-builders.model';
import { WebphoneCallQuery } from './webphone-call.query';
import { MediaDevicesController } from '../devices/media-devices.controller';

/** Creates the outgoing audio of a call: the microphone, and a gain node to control its volume. */
@Service()
export class WebphoneRtcAudioHelperService {
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly mediaDevicesController = inject(MediaDevicesController);
  private readonly _microphoneLost$ = new Subject<MediaStream>();
  /** Emits the outgoing stream of a call whose microphone has been unplugged. */
  readonly microphoneLost$ = this._microphoneLost$.asObservable();

  /** Creates outgoing audio. With `callid`, reuses that call's audio context and gain node. */
  async createAudioController({
    callid,
    createMediaStream,
  }: {
    callid?: string;
    createMediaStream: boolean;
  }): Promise<CallAudio> {
    // Look up the call first, because it may end or get a new id while the microphone is opening.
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
    resumeContext(audioContext); // A context created before the user's first click is suspended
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
 * Creates an audio context that resumes whenever the browser suspends it, for example when the
 * computer sleeps. Otherwise the other side would hear nothing.
 */
function createAudioContext(): AudioContext {
  const audioContext = new AudioContext();
  audioContext.addEventListener('statechange', () => resumeContext(audioContext));
  return audioContext;
}

/** Resumes a suspended context. A closed context can't be resumed. */
function resumeContext(audioContext: AudioContext): void {
  const { state } = audioContext;
  if (state !== 'running' && state !== 'closed') void audioContext.resume();
}
