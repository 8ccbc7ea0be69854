import { inject, Service } from '@angular/core';
import { Subject } from 'rxjs';
import type { CallAudio } from './call-builders.model';
import { WebphoneCallQuery } from './webphone-call.query';
import { MediaDevicesController } from '../devices/media-devices.controller';

/** Leads the chosen microphone over a gain stage to the stream that the others hear. */
@Service()
export class WebphoneRtcAudioHelperService {
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly mediaDevicesController = inject(MediaDevicesController);
  private readonly _microphoneLost$ = new Subject<MediaStream>();
  /** Emits the stream that has fallen silent, since its microphone was unplugged. */
  readonly microphoneLost$ = this._microphoneLost$.asObservable();

  /** A call keeps its context and its gain stage; only the microphone before them is another. */
  async createAudioController({
    callid,
    createMediaStream,
  }: {
    callid?: string;
    createMediaStream: boolean;
  }): Promise<CallAudio> {
    // Before the wait, in which the call may end or get another id.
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
    void audioContext.resume(); // a ringing call's was made before the user had clicked anything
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

/** The browser suspends it when the computer sleeps or a device fails, and the others would hear nothing. */
function createAudioContext(): AudioContext {
  const audioContext = new AudioContext();
  audioContext.addEventListener('statechange', () => {
    const { state } = audioContext;
    if (state !== 'running' && state !== 'closed') void audioContext.resume();
  });
  return audioContext;
}
