import { inject, Service } from '@angular/core';
import { WINDOW } from '@core/platform/window';
import {
  catchError,
  distinctUntilChanged,
  firstValueFrom,
  Observable,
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
    const stream$ = constraints
      ? this.open(constraints)
      : this.mediaStateQuery.selectAudioInputDevice().pipe(
          distinctUntilChanged(isSameChoice),
          switchMap((device) => this.openMicrophone(device)),
        );
    const giveUp = () =>
      throwError(() => new DOMException('The microphone does not open', 'NotReadableError'));
    return firstValueFrom(stream$.pipe(timeout({ first: openingLimitMs, with: giveUp })));
  }

  /** Opens any microphone if the chosen one is gone or in use. */
  private openMicrophone(device: MediaDevice | null): Observable<MediaStream> {
    if (!device) return this.open(anyMicrophone);
    return this.open(toAudioConstraints(device)).pipe(
      catchError((error: unknown) => {
        console.warn('[MediaDevicesController.openMicrophone]:', error);
        return this.open(anyMicrophone);
      }),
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

const anyMicrophone: MediaStreamConstraints = { audio: true, video: false };

function toAudioConstraints({ deviceId, kind, label }: MediaDevice): MediaStreamConstraints {
  if (kind !== 'audioinput') {
    throw new Error(`getAudioConstraints: the device ${label}:${deviceId} is not an input device`);
  }
  // A plain id is only a wish, and the browser may open another microphone.
  return { audio: { deviceId: { exact: deviceId } }, video: false };
}
