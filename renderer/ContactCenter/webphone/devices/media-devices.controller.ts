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

/** Some drivers never answer. */
const openingLimitMs = 20_000;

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

  /**
   * From the microphone that is chosen when it opens, unless the caller asks for another. Whoever gets
   * the stream stops it. Fails when none opens in time.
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

  /** A stream that comes when nobody waits for it any more is closed at once. */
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
