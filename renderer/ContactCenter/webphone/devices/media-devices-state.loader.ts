/*
 * Loads the first list of devices into the store and keeps the loading flag set meanwhile. The
 * list joins what the browser enumerates with a speaker picked in the browser's dialog, if it has
 * one. Either source may fail without losing the other.
 */
import { inject, Service } from '@angular/core';
import { WINDOW } from '@core/platform/window';
import { sleep } from '@core/utils/async-utils.model';
import { isSameDevice, type MediaDevice, toMediaDevice } from './media-device.model';
import { MediaDevicesStateInternalService } from './media-devices.store';

/** Some browsers list speakers only in their own dialog, which `selectAudioOutput` opens. */
type WithPicker = MediaDevices & { selectAudioOutput?: () => Promise<MediaDeviceInfo> };

const interactionCheckMs = 1000;

@Service()
export class MediaDevicesStateLoader {
  private readonly store = inject(MediaDevicesStateInternalService);
  private readonly navigator = inject(WINDOW).navigator;

  /**
   * Resolves to false on failure instead of rejecting. The flag is cleared in both cases, so
   * loading can't stay on after an error.
   */
  async init(): Promise<boolean> {
    this.store.setLoading(true);
    try {
      this.store.updateMediaDevices(await this.getMediaDevices());
      return true;
    } catch (error) {
      console.error('MediaDevicesStateLoader::init:', error);
      return false;
    } finally {
      this.store.setLoading(false);
    }
  }

  async getMediaDevices(): Promise<MediaDevice[]> {
    const mediaDevices: WithPicker = this.navigator.mediaDevices;
    // The browser opens the dialog for speakers only after the user has clicked or pressed a key,
    // so wait for that.
    const hasSpeakerDialog = !!mediaDevices.selectAudioOutput;
    const mayOpenDialog = () => this.navigator.userActivation.hasBeenActive;
    // Checks once a second, and is skipped in browsers without the dialog. Where the dialog
    // exists, `init` stays in the loading state until the user acts.
    while (hasSpeakerDialog && !mayOpenDialog()) await sleep(interactionCheckMs);
    const listedDevices = await this.loadOrReturnEmpty(() => mediaDevices.enumerateDevices());
    // If the dialog is dismissed, the promise rejects and this yields an empty list, so the
    // enumerated devices are still used.
    const pickedSpeakers = await this.loadOrReturnEmpty(async () =>
      mediaDevices.selectAudioOutput ? [await mediaDevices.selectAudioOutput()] : [],
    );
    const devices = [...listedDevices, ...pickedSpeakers].map(toMediaDevice);
    // Keeps the first of several entries with the same kind and id. If a picked speaker at index 4
    // is already listed at index 2, `findIndex` gives 2 for both, so only the entry at 2 stays.
    const isFirstOccurrence = (device: MediaDevice, index: number) =>
      devices.findIndex((otherDevice) => isSameDevice(otherDevice, device)) === index;
    return devices.filter(isFirstOccurrence);
  }

  private async loadOrReturnEmpty(
    loadDevices: () => Promise<MediaDeviceInfo[]>,
  ): Promise<MediaDeviceInfo[]> {
    try {
      return await loadDevices();
    } catch (error) {
      console.error('MediaDevicesStateLoader::getAudioOutputDevices:', error);
      return [];
    }
  }
}
