import { Service } from '@angular/core';
import { BehaviorSubject } from 'rxjs';
import { type RecordPlayData, RecordPlayingState } from './record-player.model';

/** Owns the one audio element of the page, so that one record plays at a time. */
@Service()
export class RecordPlayerController {
  private readonly audio = new Audio();
  /** The current record, also while it is paused. */
  readonly state$ = new BehaviorSubject<RecordPlayData | null>(null);
  readonly playingState$ = new BehaviorSubject<RecordPlayingState>(RecordPlayingState.Stopped);

  /** Plays a record from its beginning, in place of the current one. */
  initPlay(data: RecordPlayData): void {
    this.stop();
    this.audio.src = data.url;
    this.state$.next(data);
    this.play();
  }

  play(): void {
    this.audio.play().catch((error: unknown) => {
      console.error('[RecordPlayerController.play]:', error);
      this.stop();
    });
    this.playingState$.next(RecordPlayingState.Playing);
  }

  pause(): void {
    this.audio.pause();
    this.playingState$.next(RecordPlayingState.Paused);
  }

  stop(): void {
    this.audio.pause();
    this.state$.next(null);
    this.playingState$.next(RecordPlayingState.Stopped);
  }

  seekTo(seconds: number): void {
    this.audio.currentTime = seconds;
  }

  /** Whether the record is the current one, playing or paused. */
  isPlaying(url: string, requestGuid: string): boolean {
    const current = this.state$.value;
    return !!current && (current.url === url || current.requestGuid === requestGuid);
  }

  getCurrentState(): RecordPlayData | null {
    return this.state$.value;
  }
}
