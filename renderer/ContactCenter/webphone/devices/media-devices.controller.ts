import { inject, Service } from '@angular/core';
import { WINDOW } from '@core/platform/window';
import {
  distinctUntilChanged,
  firstValueFrom,
  map,
  Observable,
  of,
  switchMap,
  throwError,
  timeout,
} from 'rxjs';
import { type DeviceKind, isSameChoice, type MediaDevice } from './media-device.model';
import { MediaDevicesStateActualizer } from './media-devices-state.actualizer';
import { MediaDevicesStateQuery } from './media-devices-state.query';
import { MediaDevicesStateService } from './media-devices-state.service';

/** Some drivers never open a microphone, and never fail. */
const openingLimitMs = 20_000;

@Service()
export class MediaDevicesController {
  private readonly mediaDevices = inject(WINDOW).navigator.mediaDevices;
  private readonly mediaStateQuery = inject(MediaDevicesStateQuery);
  private readonly mediaStateService = inject(MediaDevicesStateService);
  private readonly mediaDevicesStateActualizer = inject(MediaDevicesStateActualizer);

  /** The browser asks the user only the first time. */
  async getPermissions(audio = true, video = false): Promise<boolean> {
    const wasAllowed = this.mediaStateQuery.getValue().isMicrophoneAllowed;
    const isAllowed = await this.mediaDevices.getUserMedia({ audio, video }).then(
      (stream) => {
        for (const track of stream.getTracks()) track.stop();
        return true;
      },
      () => false, // refused, or there is no microphone, which the panel reports
    );
    this.mediaStateService.updateMicrophonePermission(isAllowed);
    // The browser hides the names of the devices until the microphone is allowed.
    if (isAllowed && !wasAllowed) await this.mediaDevicesStateActualizer.onDeviceChanged();
    return isAllowed;
  }

  updateMediaDevice(kind: DeviceKind, device: MediaDevice | null): void {
    this.mediaStateService.updateMediaDevice(kind, device);
  }

  /**
   * Opens the chosen microphone, unless the caller asks for another. If the user chooses another one
   * meanwhile, that one is opened. The caller must stop the stream. Throws if none opens in time.
   */
  getAudioStream(constraints?: MediaStreamConstraints): Promise<MediaStream> {
    const constraints$ = constraints
      ? of(constraints)
      : this.mediaStateQuery
          .selectAudioInputDevice()
          .pipe(distinctUntilChanged(isSameChoice), map(toAudioConstraints));
    const giveUp = () =>
      throwError(() => new DOMException('The microphone does not open', 'NotReadableError'));
    return firstValueFrom(
      constraints$.pipe(
        switchMap((wanted) => this.open(wanted)),
        timeout({ first: openingLimitMs, with: giveUp }),
      ),
    );
  }

  /** Closes a stream that opens after the subscriber has gone. */
  private open(constraints: MediaStreamConstraints): Observable<MediaStream> {
    return new Observable((subscriber) => {
      this.mediaDevices.getUserMedia(constraints).then(
        (stream) => {
          if (subscriber.closed) for (const track of stream.getTracks()) track.stop();
          else subscriber.next(stream);
        },
        (error: unknown) => subscriber.error(error),
      );
    });
  }
}

function toAudioConstraints(device: MediaDevice | null): MediaStreamConstraints {
  if (!device) return { audio: true, video: false };
  const { deviceId, kind, label } = device;
  if (kind !== 'audioinput') {
    throw new Error(`getAudioConstraints: the device ${label}:${deviceId} is not an input device`);
  }
  return { audio: { deviceId }, video: false };
}
