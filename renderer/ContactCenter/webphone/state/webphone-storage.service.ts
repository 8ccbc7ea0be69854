/*
 * Keeps three volume levels in the browser's local storage, so that they survive a reload. All
 * access goes through `write` and `read`, which convert between numbers and text.
 */
import { inject, Service } from '@angular/core';
import { WINDOW } from '@core/platform/window';

/**
 * Changing one of these keys loses the level that users have already saved under it.
 */
export const WebphoneStorageKey = {
  RingVolume: 'webphone-ring-volume',
  MicrophoneGain: 'webphone-microphone-gain',
  SpeakerVolume: 'webphone-speaker-volume',
} as const;
type LevelKey = (typeof WebphoneStorageKey)[keyof typeof WebphoneStorageKey];

/** Stores the user's volumes as percentages. Returns null for a volume that was never set. */
@Service()
export class WebphoneStorageService {
  private readonly localStorage = inject(WINDOW).localStorage;

  setRingVolume = (percent: number) => this.write(WebphoneStorageKey.RingVolume, percent);
  getRingVolume = () => this.read(WebphoneStorageKey.RingVolume);
  setMicrophoneGain = (percent: number) => this.write(WebphoneStorageKey.MicrophoneGain, percent);
  getMicrophoneGain = () => this.read(WebphoneStorageKey.MicrophoneGain);
  setSpeakerVolume = (percent: number) => this.write(WebphoneStorageKey.SpeakerVolume, percent);
  getSpeakerVolume = () => this.read(WebphoneStorageKey.SpeakerVolume);

  /**
   * Rounds to a whole percentage, since `read` parses integers: 49.6 is stored as "50", not cut to
   * 49 on reading.
   */
  private write(key: LevelKey, percent: number): void {
    this.localStorage.setItem(key, String(Math.round(percent)));
  }

  /**
   * A missing or unreadable entry parses to NaN and becomes null. A stored 0 stays 0, so a
   * caller's `??` default doesn't replace a muted volume.
   */
  private read(key: LevelKey): number | null {
    const percent = Number.parseInt(this.localStorage.getItem(key) ?? '', 10);
    return Number.isNaN(percent) ? null : percent;
  }
}
