/*
 * Connects the audio settings of the webphone with the calls and the ringtone that use them.
 * Volume changes go two ways: they are applied to the audio that is playing, and they are stored.
 * Device changes arrive as streams instead, which `embed` subscribes to once and which then run
 * until this service is destroyed.
 */
import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { distinctUntilChanged, map, type Observable } from 'rxjs';
import { findRingByName, type Ringtone } from '../state/ringtone.model';
import { WebphoneRtcAudioService } from '../audio/webphone-rtc-audio.service';
import { isSameChoice, type MediaDevice } from '../devices/media-device.model';
import { MediaDevicesStateQuery } from '../devices/media-devices-state.query';
import { WebphoneStateQuery } from '../state/webphone-state.query';
import { WebphoneStateService } from '../state/webphone-state.service';
import { WebphoneStorageService } from '../state/webphone-storage.service';

/** Changes the ringtone and the volumes. All volumes are percentages. */
@Service()
export class WebphoneAudioController {
  private readonly webphoneStateQuery = inject(WebphoneStateQuery);
  private readonly webphoneStateService = inject(WebphoneStateService);
  private readonly webphoneStorageService = inject(WebphoneStorageService);
  private readonly mediaStateQuery = inject(MediaDevicesStateQuery);
  private readonly webphoneRtcAudioService = inject(WebphoneRtcAudioService);
  private readonly destroyRef = inject(DestroyRef);

  /**
   * Makes ongoing calls use the new device whenever the user chooses another microphone or speaker.
   * Returns false if this was already set up.
   */
  embed(): boolean {
    // The flag is kept in the webphone state. Without this check, a second call would subscribe
    // again and each device change would be handled twice.
    if (this.webphoneStateQuery.isEmbedded) return false;
    this.applyDeviceChanges(this.mediaStateQuery.selectAudioInputDevice(), 'Input', () =>
      this.webphoneRtcAudioService.audioInputChanged(),
    );
    this.applyDeviceChanges(this.mediaStateQuery.selectAudioOutputDevice(), 'Output', (device) =>
      this.webphoneRtcAudioService.audioOutputChanged(device),
    );
    this.webphoneStateService.updateEmbedding(true);
    return true;
  }

  /**
   * Emits undefined if no ringtone has the stored name. The folder and file name are joined as
   * they are, so any separator has to be part of `audioDir`.
   */
  selectRing(): Observable<(Ringtone & { path: string }) | undefined> {
    return this.webphoneStateQuery.ringName$.pipe(
      map((name) => {
        const ring = findRingByName(name);
        if (!ring) return undefined;
        return { ...ring, path: this.webphoneStateQuery.audioDir + ring.file };
      }),
    );
  }

  async setRing(ring: Ringtone): Promise<void> {
    await this.webphoneStateService.updateRing(ring);
  }

  getRingVolume(): number {
    // A stored volume of 0 is kept, because only a missing value falls back to the default.
    return this.webphoneStorageService.getRingVolume() ?? this.webphoneStateQuery.defaultRingVolume;
  }

  async setRingVolume(percent: number): Promise<void> {
    this.webphoneStorageService.setRingVolume(percent);
    const { audioElement } = this.webphoneStateQuery.getValue();
    // An audio element takes a volume from 0 to 1, so 40 percent becomes 0.4. If there is no
    // element yet, the volume is only stored.
    if (audioElement) audioElement.volume = percent / 100;
  }

  getMicrophoneGain(): number {
    return this.webphoneRtcAudioService.getMicrophoneGain();
  }

  /**
   * Stores the microphone gain and applies it to all calls, or only to `gainNode` if it is given.
   */
  setMicrophoneGain(percent: number, context?: AudioContext, gainNode?: GainNode): void {
    // The gain is applied before it is stored, so if applying it throws, the stored value stays as
    // it was. It is stored even if only one gain node is changed.
    this.webphoneRtcAudioService.setMicrophoneGain(percent, context, gainNode);
    this.webphoneStorageService.setMicrophoneGain(percent);
  }

  getSpeakerVolume(): number {
    return this.webphoneRtcAudioService.getSpeakerVolume();
  }

  /** Stores the speaker volume and applies it to all calls, or only to `element` if it is given. */
  setSpeakerVolume(percent: number, element?: HTMLAudioElement): void {
    // As with the gain, a volume set for a single element also becomes the stored one.
    this.webphoneRtcAudioService.setSpeakerVolume(percent, element);
    this.webphoneStorageService.setSpeakerVolume(percent);
  }

  /**
   * Calls `change` for the first device that the stream emits, and then only when the choice
   * differs from the previous one. Null is passed on too. An error from the stream is logged under
   * `name` and ends the subscription, so later device changes are no longer applied.
   */
  private applyDeviceChanges(
    device$: Observable<MediaDevice | null>,
    name: 'Input' | 'Output',
    change: (device: MediaDevice | null) => void,
  ): void {
    device$
      .pipe(distinctUntilChanged(isSameChoice), takeUntilDestroyed(this.destroyRef))
      .subscribe({
        next: (device) => void change(device),
        error: (error: unknown) => console.error(`[WebphoneRtcAudio.AudioDevice.${name}]:`, error),
      });
  }
}
