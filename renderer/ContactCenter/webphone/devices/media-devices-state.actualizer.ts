/*
 * Listens for the browser's device changes and replaces the stored device list with a freshly read
 * one. The store then picks the current microphone and speaker again from that list.
 */
import { inject, Service } from '@angular/core';
import { WINDOW } from '@core/platform/window';
import { toMediaDevice } from './media-device.model';
import { MediaDevicesStateInternalService } from './media-devices.store';

/** Updates the list of devices when a device is plugged in or unplugged. */
@Service()
export class MediaDevicesStateActualizer {
  private readonly store = inject(MediaDevicesStateInternalService);
  private readonly mediaDevices = inject(WINDOW).navigator.mediaDevices;

  init(): void {
    // Assigning the property, rather than adding a listener, means a repeated `init` leaves just
    // one handler.
    this.mediaDevices.ondevicechange = () => void this.onDeviceChanged();
  }

  async onDeviceChanged(): Promise<void> {
    try {
      const devices = await this.mediaDevices.enumerateDevices();
      this.store.updateMediaDevices(devices.map(toMediaDevice));
    } catch (error) {
      // If reading fails, the previous list stays in the store.
      console.error('MediaDevicesStateActualizer::onDeviceChanged:', error);
    }
  }
}
