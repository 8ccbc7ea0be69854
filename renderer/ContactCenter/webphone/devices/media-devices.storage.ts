import { inject, Service } from '@angular/core';
import { StorageService } from '@core/platform/storage.service';
import {
  type DeviceKind,
  isMediaDevice,
  type MediaDevice,
  MediaDeviceStorageKey,
} from './media-device.model';

/** Remembers the chosen devices, even while they are unplugged. */
@Service()
export class MediaDevicesStorage {
  private readonly storageService = inject(StorageService);

  saveDevice(device: MediaDevice): void {
    this.storageService.setItem(MediaDeviceStorageKey[device.kind], device);
  }

  loadDevice(kind: DeviceKind): MediaDevice | null {
    const device = this.storageService.getItem(MediaDeviceStorageKey[kind]);
    return device === null || isMediaDevice(device) ? device : this.removeDevice(kind);
  }

  removeDevice(kind: DeviceKind): null {
    this.storageService.deleteItem(MediaDeviceStorageKey[kind]);
    return null;
  }
}
