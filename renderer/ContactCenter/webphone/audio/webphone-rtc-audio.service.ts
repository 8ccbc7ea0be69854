import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { sleep } from '@core/utils/async-utils.model';
import { TaskQueues } from '@core/utils/task-queues.model';
import {
  distinctUntilChanged,
  EMPTY,
  filter,
  finalize,
  firstValueFrom,
  fromEvent,
  map,
  type Observable,
  switchMap,
  take,
  tap,
} from 'rxjs';
import {
  chooseRing,
  isCallIdle,
  isConsultativeCall,
  type RingChoice,
} from '../calls/call-rules.model';
import type { WebphoneCall } from '../calls/webphone-call.model';
import { WebphoneCallQuery } from '../calls/webphone-call.query';
import { WebphoneCallStateService } from '../calls/webphone-call-state.service';
import type { MediaDevice } from '../devices/media-device.model';
import type { SipSession } from '../sip/sip.model';
import { WebphoneStateQuery } from '../state/webphone-state.query';
import { WebphoneStorageService } from '../state/webphone-storage.service';
import {
  AUTO_ANSWER_RING,
  CALL_WAITING_RING,
  CAMPAIGN_RING,
  findRingByName,
  type Ringtone,
} from '../state/ringtone.model';
import { WebphoneRtcAudioHelperService } from '../calls/webphone-rtc-audio-helper.service';

/** Plays ringtones, and applies the chosen volumes and audio devices to calls. */
@Service()
export class WebphoneRtcAudioService {
  private readonly webphoneStateQuery = inject(WebphoneStateQuery);
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly webphoneCallStateService = inject(WebphoneCallStateService);
  private readonly webphoneStorageService = inject(WebphoneStorageService);
  private readonly audioHelper = inject(WebphoneRtcAudioHelperService);
  /**
   * The id of the latest ringtone request. Older requests that are still waiting for the audio
   * player are ignored.
   */
  private latestRingRequestId = 0;
  /**
   * Queues the microphone changes of each call. Otherwise a slow change could finish after a newer
   * one, and replace the user's latest choice.
   */
  private readonly microphoneChanges = new TaskQueues<string>();

  /** Emits when a ringtone that isn't repeated has finished. */
  private readonly ringEnded$ = this.webphoneStateQuery.audioElement$.pipe(
    filter((player) => player !== null),
    switchMap((player) => fromEvent(player, 'ended')),
  );

  constructor() {
    this.webphoneCallQuery
      .selectAll()
      .pipe(
        map(chooseRing),
        distinctUntilChanged(),
        switchMap((choice) => this.playChosenRing(choice)),
        takeUntilDestroyed(),
      )
      .subscribe();
    this.audioHelper.microphoneLost$
      .pipe(takeUntilDestroyed())
      .subscribe((mediaStream) => void this.replaceLostMicrophone(mediaStream));
  }

  /** Plays the given ringtone, or by default the one that the user has chosen. */
  async playRing(ring?: Ringtone, repeat = true): Promise<boolean> {
    const requestId = ++this.latestRingRequestId;
    const player = await firstValueFrom(this.webphoneStateQuery.audioElement$);
    const name = await firstValueFrom(this.webphoneStateQuery.ringName$);
    const chosenRing = ring ?? findRingByName(name);
    const isLatestRequest = requestId === this.latestRingRequestId;
    if (!player || !chosenRing || !isLatestRequest) return false;
    player.loop = repeat;
    this.setRing(chosenRing);
    await player.play().catch((error: unknown) => {
      // An AbortError only means that the ringtone was stopped before it started. Log other errors,
      // for example when the browser blocks sound before the user's first click.
      const wasStopped = error instanceof DOMException && error.name === 'AbortError';
      if (!wasStopped) console.warn('[WebphoneRtcAudio.PlayRing]:', error);
    });
    return true;
  }

  setRing({ file }: Ringtone): void {
    const { audioElement, audioDir } = this.webphoneStateQuery.getValue();
    if (audioElement) audioElement.src = audioDir + file;
  }

  stopRing(): void {
    this.latestRingRequestId += 1;
    this.webphoneStateQuery.getValue().audioElement?.pause();
  }

  getMicrophoneGain(): number {
    return (
      this.webphoneStorageService.getMicrophoneGain() ??
      this.webphoneStateQuery.defaultMicrophoneGain
    );
  }

  /** Sets the microphone gain in percent for all calls, or only for `gainNode` if it is given. */
  setMicrophoneGain(percent: number, context?: AudioContext, gainNode?: GainNode): void {
    const gain = (percent / 100) * this.webphoneStateQuery.microphoneMaxGain;
    if (context && gainNode) {
      gainNode.gain.setValueAtTime(gain, context.currentTime);
      return;
    }
    for (const { audioContext, gainController } of this.webphoneCallQuery.getAll()) {
      gainController.gain.setValueAtTime(gain, audioContext.currentTime);
    }
  }

  getSpeakerVolume(): number {
    return (
      this.webphoneStorageService.getSpeakerVolume() ?? this.webphoneStateQuery.defaultSpeakerVolume
    );
  }

  /** Sets the speaker volume in percent for all calls, or only for `element` if it is given. */
  setSpeakerVolume(percent: number, element?: HTMLAudioElement): void {
    const volume = percent / 100;
    if (element) {
      element.volume = volume;
      return;
    }
    for (const { audioElement } of this.webphoneCallQuery.getAll()) audioElement.volume = volume;
  }

  /**
   * Switches all calls to the chosen microphone. Consultations are skipped, because they use the
   * microphone of their main call.
   */
  async audioInputChanged(): Promise<boolean> {
    const hasOwnMicrophone = (call: WebphoneCall) => !isConsultativeCall(call) && !isCallIdle(call);
    const calls = this.webphoneCallQuery.getAll({ filterBy: hasOwnMicrophone });
    await Promise.all(calls.map((call) => this.changeMicrophoneInTurn(call)));
    return calls.length > 0;
  }

  async updateSenders({ track, session }: { track: MediaStreamTrack; session: SipSession }) {
    await session.changeMicrophone(track);
    console.log('[UpdateSenders]: Renegotiation is done', session.id, track.id);
  }

  async audioOutputChanged(device: MediaDevice | null): Promise<void> {
    if (!device) {
      console.error('[WebphoneRtcAudio.AudioOutputChanged]: Audio output device not found');
      return;
    }
    const player = await firstValueFrom(this.webphoneStateQuery.audioElement$);
    if (!player || !('setSinkId' in player)) {
      console.warn(
        '[WebphoneRtcAudio.AudioOutputChanged]: Browser does not support output device selection.',
      );
      return;
    }
    const playOnDevice = (element: HTMLAudioElement, logTag: string) =>
      element.setSinkId(device.deviceId).catch((error: unknown) => console.error(logTag, error));
    await playOnDevice(player, '[WebphoneRtcAudio.AudioOutputChanged]:');
    await Promise.all(
      this.webphoneCallQuery
        .getAll()
        .map(({ callid, audioElement }) =>
          playOnDevice(audioElement, `[WebphoneRtcAudio.AudioOutputChanged.${callid}]:`),
        ),
    );
  }

  playAutoAnswerRing(): Promise<boolean> {
    return this.playRingOnce(AUTO_ANSWER_RING);
  }

  applyVolumes({ audioContext, gainController, audioElement }: WebphoneCall): void {
    this.setMicrophoneGain(this.getMicrophoneGain(), audioContext, gainController);
    this.setSpeakerVolume(this.getSpeakerVolume(), audioElement);
  }

  private playRingOnce(ring: Ringtone): Promise<boolean> {
    const repeat = false;
    return this.playRing(ring, repeat);
  }

  /**
   * Plays or stops the ringtone. Some ringtones start or repeat only while the returned observable
   * has a subscriber.
   */
  private playChosenRing(choice: RingChoice): Observable<unknown> {
    switch (choice) {
      case 'none':
        this.stopRing();
        return EMPTY;
      case 'own': // Restarts when the user chooses another ringtone
        return this.webphoneStateQuery.ringName$.pipe(tap(() => void this.playRing()));
      case 'call waiting': // Restarts after an interruption by the auto-answer ring
        void this.playRing(CALL_WAITING_RING);
        return this.ringEnded$.pipe(tap(() => void this.playRing(CALL_WAITING_RING)));
      case 'campaign':
        void this.playRingOnce(CAMPAIGN_RING);
        return this.ringEnded$.pipe(
          take(1),
          finalize(() => this.webphoneCallStateService.silencePreviews()),
        );
    }
  }

  /**
   * Keeps trying to open a microphone until the call has sound again. This matters when a headset
   * is unplugged only briefly: the chosen device stays the same, so nothing else would restore the
   * sound.
   */
  private async replaceLostMicrophone(lostStream: MediaStream): Promise<void> {
    const findSilentCall = () =>
      this.webphoneCallQuery
        .getAll()
        .find((call) => call.mediaStream === lostStream && !isConsultativeCall(call));
    let retryDelayMs = 500;
    let silentCall = findSilentCall();
    while (silentCall) {
      await this.changeMicrophoneInTurn(silentCall);
      await sleep(retryDelayMs);
      retryDelayMs = Math.min(retryDelayMs * 2, 10_000);
      silentCall = findSilentCall();
    }
  }

  private changeMicrophoneInTurn(call: WebphoneCall): Promise<void> {
    return this.microphoneChanges.run(call.callid, () => this.changeMicrophone(call));
  }

  private async changeMicrophone({ callid }: WebphoneCall): Promise<void> {
    try {
      const session = this.webphoneCallQuery.getCall(callid)?.session;
      if (!session?.connection) return; // Still ringing. Answering opens the new microphone
      const { mediaStream } = await this.audioHelper.createAudioController({
        callid,
        createMediaStream: true,
      });
      const [track] = mediaStream?.getAudioTracks() ?? [];
      if (!mediaStream || !track) return;
      try {
        await this.updateSenders({ track, session });
      } finally {
        // Release the old microphone even if switching to the new one fails.
        this.webphoneCallStateService.updateMediaStream(callid, mediaStream);
      }
    } catch (error) {
      console.error('[WebphoneRtcAudio.AudioInputChanged]:', error);
    }
  }
}
