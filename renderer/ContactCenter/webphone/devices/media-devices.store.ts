import { inject, Service } from '@angular/core';
import { BaseStore } from '@core/store/base-store';
import {
  type DeviceKind,
  findDefaultDevice,
  isSameDevice,
  type MediaDevice,
} from './media-device.model';
import { MediaDevicesStorage } from './media-devices.storage';

export type MediaDevicesState = {
  mediaDevices: readonly MediaDevice[];
  /** Null until the user has been asked. */
  isMicrophoneAllowed: boolean | null;
  audioInputDevice: MediaDevice | null;
  audioOutputDevice: MediaDevice | null;
};

@Service()
export class MediaDevicesStateInternalService extends BaseStore<MediaDevicesState> {
  private readonly mediaDevicesStorage = inject(MediaDevicesStorage);

  constructor() {
    const nothingKnown = {
      mediaDevices: [],
      isMicrophoneAllowed: null,
      audioInputDevice: null,
      audioOutputDevice: null,
    };
    super({ ...nothingKnown, loading: true }, { name: 'media-devices' });
  }

  updateMediaDevices(mediaDevices: readonly MediaDevice[]): void {
    this.update({
      mediaDevices,
      audioInputDevice: this.findRemembered(mediaDevices, 'audioinput'),
      audioOutputDevice: this.findRemembered(mediaDevices, 'audiooutput'),
    });
  }

  /** Null restores the stored choice. `add` is for a device that the browser doesn't list. */
  updateMediaDevice(kind: DeviceKind, device: MediaDevice | null, { add = false } = {}): void {
    if (device && device.kind !== kind) {
      throw new Error(
        `MediaDevicesStateInternalService::updateMediaDevice: Kind mismatch for device ${device.deviceId} ${kind}:${device.kind}`,
      );
    }
    const known = this.getValue().mediaDevices;
    const mediaDevices = add && device ? [...known, device] : known;
    const chosen = device
      ? this.choose(mediaDevices, device)
      : this.findRemembered(mediaDevices, kind);
    this.update({
      mediaDevices,
      ...(kind === 'audioinput' && { audioInputDevice: chosen }),
      ...(kind === 'audiooutput' && { audioOutputDevice: chosen }),
    });
  }

  /** A missing device stays stored, and is chosen again when it is back. */
  private findRemembered(devices: readonly MediaDevice[], kind: DeviceKind): MediaDevice | null {
    const remembered = this.mediaDevicesStorage.loadDevice(kind);
    const present = remembered && devices.find((device) => isSameDevice(device, remembered));
    return present ?? findDefaultDevice(devices, kind);
  }

  private choose(devices: readonly MediaDevice[], device: MediaDevice): MediaDevice | null {
    const present = devices.find((candidate) => isSameDevice(candidate, device));
    if (!present) return findDefaultDevice(devices, device.kind);
    this.mediaDevicesStorage.saveDevice(present);
    return present;
  }
}
