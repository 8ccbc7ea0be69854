import { inject, Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { BehaviorSubject, Subject } from 'rxjs';
import { PlayerController } from './player.controller';
import { type PlayerData, type RecordPlayData, RecordPlayingState } from './record-player.model';

const { Playing, Paused, Stopped } = RecordPlayingState;

/**
 * Plays all recordings with the same audio element, so that only one recording plays at a time. At
 * the end of a recording, the audio element pauses and goes back to the beginning.
 *
 * Stopped ──> Playing <──> Paused
 *    ^           │            │
 *    └───────────┴────────────┘
 */
@Service()
export class RecordPlayerController {
  private readonly playerController = inject(PlayerController);
  private readonly toast = inject(ToastNotificationsService);

  private readonly audio = new Audio();
  /** The recording in the player, which may be playing or paused. Null if the player is closed. */
  readonly state$ = new BehaviorSubject<RecordPlayData | null>(null);
  readonly playingState$ = new BehaviorSubject<RecordPlayingState>(Stopped);
  /** The playback position and the length of the recording. */
  readonly playerData$ = new BehaviorSubject<PlayerData>({ currentTime: 0 });
  /** Emits the guid of the request whose voicemail has been deleted. */
  readonly voicemailDeleted$ = new Subject<string>();

  // The values of `state$` and `playingState$` as signals.
  readonly current = toSignal(this.state$, { requireSync: true });
  readonly playingState = toSignal(this.playingState$, { requireSync: true });

  private get recordInPlayer(): RecordPlayData | null {
    return this.state$.value;
  }

  constructor() {
    const updateState = () => this.updateStateFromElement();
    for (const type of ['play', 'playing', 'pause', 'timeupdate', 'durationchange']) {
      this.audio.addEventListener(type, updateState);
    }
    this.audio.addEventListener('ended', () => this.seekTo(0));
    this.audio.addEventListener('error', () => this.handleError(this.audio.error));
  }

  /** Stops the current recording, and plays `newRecord` from the beginning. */
  initPlay(newRecord: RecordPlayData): void {
    this.stop();
    this.audio.src = newRecord.url;
    this.state$.next(newRecord);
    this.play();
  }

  play(): void {
    const record = this.recordInPlayer;
    if (!record) return;
    this.playingState$.next(Playing);
    this.audio.play().catch((error: unknown) => {
      const wasInterrupted = error instanceof DOMException && error.name === 'AbortError';
      const isStillInPlayer = this.recordInPlayer === record;
      if (!wasInterrupted && isStillInPlayer) this.handleError(error);
    });
  }

  pause(): void {
    if (!this.recordInPlayer) return;
    this.audio.pause();
    this.playingState$.next(Paused);
  }

  stop(): void {
    if (!this.recordInPlayer) return;
    this.audio.pause();
    this.cancelLoading();
    this.state$.next(null);
    this.playingState$.next(Stopped);
    this.playerData$.next({ currentTime: 0 });
  }

  private cancelLoading(): void {
    this.audio.removeAttribute('src');
    this.audio.load();
  }

  seekTo(seconds: number): void {
    this.audio.currentTime = seconds;
    this.playerData$.next({ ...this.playerData$.value, currentTime: seconds });
  }

  /** Returns whether this recording is in the player, where it may be playing or paused. */
  isPlaying(url: string, requestGuid: string): boolean {
    const current = this.current();
    return !!current && (current.url === url || current.requestGuid === requestGuid);
  }

  getCurrentState(): RecordPlayData | null {
    return this.state$.value;
  }

  /** Downloads the recording in the player. On failure, shows a toast and returns false. */
  async downloadRecord(): Promise<boolean> {
    const record = this.recordInPlayer;
    return !!record && this.playerController.downloadRecord(record.requestGuid, record.url);
  }

  /**
   * Deletes the voicemail in the player, and then closes the player. On failure, shows a toast and
   * returns false.
   */
  async deleteRecord(): Promise<boolean> {
    const record = this.recordInPlayer;
    if (!record) return false;
    const isDeleted = await this.playerController.deleteRecord(record.requestGuid);
    if (!isDeleted) return false;
    this.voicemailDeleted$.next(record.requestGuid);
    const isStillInPlayer = this.recordInPlayer?.requestGuid === record.requestGuid;
    if (isStillInPlayer) this.stop();
    return true;
  }

  /** Reads the state directly from the audio element, because the element's events arrive late. */
  private updateStateFromElement(): void {
    if (!this.recordInPlayer) return;
    const { currentTime, duration, paused } = this.audio;
    const newPlayingState = paused ? Paused : Playing;
    const hasStateChanged = newPlayingState !== this.playingState$.value;
    if (hasStateChanged) this.playingState$.next(newPlayingState);
    const isDurationKnown = Number.isFinite(duration);
    this.playerData$.next({ currentTime, duration: isDurationKnown ? duration : undefined });
  }

  private handleError(error: unknown): void {
    const record = this.recordInPlayer;
    if (!record) return;
    console.error('[RecordPlayerController]:', record.requestGuid, getErrorCode(error));
    this.stop();
    this.toast.openDefaultError();
  }
}

/** Omits the error's message, because it may contain the recording's URL. */
function getErrorCode(error: unknown): number | string | false {
  if (error instanceof MediaError) return error.code;
  return error instanceof Error && error.name;
}
