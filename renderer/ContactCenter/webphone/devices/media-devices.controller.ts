import { inject, Service } from '@angular/core';
import { WINDOW } from '@core/platform/window';
import { firstValueFrom } from 'rxjs';
import type { DeviceKind, MediaDevice } from './media-device.model';
import { MediaDevicesStateActualizer } from './media-devices-state.actualizer';
import { MediaDevicesStateQuery } from './media-devices-state.query';
import { MediaDevicesStateService } from './media-devices-state.service';

@Service()
export class MediaDevicesController {
  private readonly mediaDevices = inject(WINDOW).navigator.mediaDevices;
  private readonly mediaStateQuery = inject(MediaDevicesStateQuery);
  private readonly mediaStateService = inject(MediaDevicesStateService);
  private readonly mediaDevicesStateActualizer = inject(MediaDevicesStateActualizer);

  /** Asks the user once; afterwards the browser answers for them. */
  async getPermissions(audio = true, video = false): Promise<boolean> {
    const wasAllowed = this.mediaStateQuery.getValue().isMicrophoneAllowed;
    const isAllowed = await this.mediaDevices.getUserMedia({ audio, video }).then(
      (stream) => {
        for (const track of stream.getTracks()) track.stop();
        return true;
      },
      () => false, // refused, or there is no microphone: the panel says so
    );
    this.mediaStateService.updateMicrophonePermission(isAllowed);
    // Until now the browser has hidden what the devices are called.
    if (isAllowed && !wasAllowed) await this.mediaDevicesStateActualizer.onDeviceChanged();
    return isAllowed;
  }

  updateMediaDevice(kind: DeviceKind, device: MediaDevice | null): void {
    this.mediaStateService.updateMediaDevice(kind, device);
  }

  /** From the chosen microphone, unless the caller asks for another. Whoever gets it stops it. */
  async getAudioStream(constraints?: MediaStreamConstraints): Promise<MediaStream> {
    return this.mediaDevices.getUserMedia(constraints ?? (await this.getAudioConstraints()));
  }

  private async getAudioConstraints(): Promise<MediaStreamConstraints> {
    const device = await firstValueFrom(this.mediaStateQuery.selectAudioInputDevice());
    if (!device) return { audio: true, video: false };
    const { deviceId, kind, label } = device;
    if (kind !== 'audioinput') {
      throw new Error(
        `getAudioConstraints: the device ${label}:${deviceId} is not an input device`,
      );
    }
    return { audio: { deviceId }, video: false };
  }
}
