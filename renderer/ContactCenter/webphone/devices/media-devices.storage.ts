/*
 * Saves one chosen device per kind in the browser's storage and reads it back. Stored values are
 * checked on reading, since they may not have the expected shape.
 */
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
    const storedValue = this.storageService.getItem(MediaDeviceStorageKey[kind]);
    if (isMediaDevice(storedValue)) return storedValue;
    // Null means that nothing is stored. Any other value that fails the check is deleted, so the
    // next load starts from an empty entry.
    const isInvalid = storedValue !== null;
    if (isInvalid) this.removeDevice(kind);
    return null;
  }

  removeDevice(kind: DeviceKind): null {
    this.storageService.deleteItem(MediaDeviceStorageKey[kind]);
    return null;
  }
}
