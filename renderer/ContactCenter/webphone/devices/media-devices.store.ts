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
  /** Null until the user has answered the browser's request. */
  isMicrophoneAllowed: boolean | null;
  audioInputDevice: MediaDevice | null;
  audioOutputDevice: MediaDevice | null;
};

@Service()
export class MediaDevicesStateInternalService extends BaseStore<MediaDevicesState> {
  private readonly mediaDevicesStorage = inject(MediaDevicesStorage);

  constructor() {
    const initialState = {
      mediaDevices: [],
      isMicrophoneAllowed: null,
      audioInputDevice: null,
      audioOutputDevice: null,
    };
    super({ ...initialState, loading: true }, { name: 'media-devices' });
  }

  updateMediaDevices(mediaDevices: readonly MediaDevice[]): void {
    this.update({
      mediaDevices,
      audioInputDevice: this.findStoredOrDefaultDevice(mediaDevices, 'audioinput'),
      audioOutputDevice: this.findStoredOrDefaultDevice(mediaDevices, 'audiooutput'),
    });
  }

  /**
   * Sets the chosen device, or restores the stored choice if `device` is null. With `add`, also
   * adds the device to the list.
   */
  updateMediaDevice(kind: DeviceKind, device: MediaDevice | null, { add = false } = {}): void {
    if (device && device.kind !== kind) {
      throw new Error(
        `MediaDevicesStateInternalService::updateMediaDevice: Kind mismatch for device ${device.deviceId} ${kind}:${device.kind}`,
      );
    }
    const listedDevices = this.getValue().mediaDevices;
    const mediaDevices = add && device ? [...listedDevices, device] : listedDevices;
    const chosenDevice = device
      ? this.storeChosenDevice(mediaDevices, device)
      : this.findStoredOrDefaultDevice(mediaDevices, kind);
    const change: Partial<MediaDevicesState> = { mediaDevices };
    if (kind === 'audioinput') change.audioInputDevice = chosenDevice;
    if (kind === 'audiooutput') change.audioOutputDevice = chosenDevice;
    this.update(change);
  }

  /** Returns the stored device, or the default device while the stored one is unplugged. */
  private findStoredOrDefaultDevice(
    devices: readonly MediaDevice[],
    kind: DeviceKind,
  ): MediaDevice | null {
    const storedDevice = this.mediaDevicesStorage.loadDevice(kind);
    const pluggedInDevice =
      storedDevice && devices.find((device) => isSameDevice(device, storedDevice));
    return pluggedInDevice ?? findDefaultDevice(devices, kind);
  }

  /**
   * Stores and returns the chosen device. If the device isn't listed, returns the default device
   * without storing it.
   */
  private storeChosenDevice(
    devices: readonly MediaDevice[],
    chosenDevice: MediaDevice,
  ): MediaDevice | null {
    const listedDevice = devices.find((device) => isSameDevice(device, chosenDevice));
    if (!listedDevice) return findDefaultDevice(devices, chosenDevice.kind);
    this.mediaDevicesStorage.saveDevice(listedDevice);
    return listedDevice;
  }
}
