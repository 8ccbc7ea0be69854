import { computed, Service, signal } from '@angular/core';
import type { LocalPresenceScore } from './local-presence.model';

export type LocalPresenceState = LocalPresenceScore & {
  /**
   * Whether the score belongs to the current phone numbers and record list. Already true while that
   * score is being calculated.
   */
  valid: boolean;
  /**
   * Whether a new score is being calculated. Until it arrives, the state has the previous score.
   */
  loading: boolean;
};

@Service({ autoProvided: false })
export class LocalPresenceStore {
  private readonly _state = signal<LocalPresenceState>({
    coveredTotal: 0,
    coveredPercent: 0,
    uncoveredTotal: 0,
    uncoveredPercent: 0,
    notInAccountAreaCodes: [],
    suggestedBns: [],
    valid: false,
    loading: false,
  });
  readonly state = this._state.asReadonly();
  readonly valid = computed(() => this.state().valid);
  readonly loading = computed(() => this.state().loading);
  /** Whether some area codes aren't covered, which makes local presence less effective. */
  readonly nonEffective = computed(() => this.state().uncoveredTotal > 0);

  update(score: LocalPresenceScore, valid: boolean): void {
    this._state.set({ ...score, valid, loading: false });
  }

  /** Marks the score as outdated, but keeps it because its suggested numbers are still shown. */
  invalidate(): void {
    this.changeStatus({ loading: false, valid: false });
  }

  startLoading(): void {
    this.changeStatus({ loading: true, valid: true });
  }

  private changeStatus(status: Pick<LocalPresenceState, 'loading' | 'valid'>): void {
    this._state.update((state) => ({ ...state, ...status }));
  }
}
