/*
 * Passes permission and device changes on to the device store and holds no state itself. A null
 * device makes the store return to the stored or default one.
 */
import { inject, Service } from '@angular/core';
import type { DeviceKind, MediaDevice } from './media-device.model';
import { MediaDevicesStateInternalService } from './media-devices.store';

@Service()
export class MediaDevicesStateService {
  private readonly store = inject(MediaDevicesStateInternalService);

  updateMicrophonePermission(isMicrophoneAllowed: boolean): void {
    this.store.update({ isMicrophoneAllowed });
  }

  updateMediaDevice(kind: DeviceKind, device: MediaDevice | null): void {
    this.store.updateMediaDevice(kind, device);
  }
}
