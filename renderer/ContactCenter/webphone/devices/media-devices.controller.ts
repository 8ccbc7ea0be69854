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

/**
 * Stop waiting for a microphone after this time. Some drivers neither open it nor report an error.
 */
const openingLimitMs = 20_000;

@Service()
export class MediaDevicesController {
  private readonly mediaDevices = inject(WINDOW).navigator.mediaDevices;
  private readonly mediaStateQuery = inject(MediaDevicesStateQuery);
  private readonly mediaStateService = inject(MediaDevicesStateService);
  private readonly mediaDevicesStateActualizer = inject(MediaDevicesStateActualizer);

  /** Requests access to the microphone. The browser asks the user only the first time. */
  async getPermissions(audio = true, video = false): Promise<boolean> {
    const wasAllowed = this.mediaStateQuery.getValue().isMicrophoneAllowed;
    const isAllowed = await this.mediaDevices.getUserMedia({ audio, video }).then(
      (stream) => {
        stopTracks(stream);
        return true;
      },
      () => false, // The user refused, or there is no microphone. The softphone shows the reason.
    );
    this.mediaStateService.updateMicrophonePermission(isAllowed);
    // The browser hides the devices' names until the microphone is allowed.
    const areDeviceNamesNew = isAllowed && !wasAllowed;
    if (areDeviceNamesNew) await this.mediaDevicesStateActualizer.onDeviceChanged();
    return isAllowed;
  }

  updateMediaDevice(kind: DeviceKind, device: MediaDevice | null): void {
    this.mediaStateService.updateMediaDevice(kind, device);
  }

  /**
   * Opens the chosen microphone. If `constraints` are given, opens any matching device instead.
   * Throws if no device opens in time. The caller must stop the returned stream.
   */
  getAudioStream(constraints?: MediaStreamConstraints): Promise<MediaStream> {
    const stream$ = constraints ? this.openStream(constraints) : this.openChosenMicrophone();
    const throwTimeoutError = () =>
      throwError(() => new DOMException('The microphone does not open', 'NotReadableError'));
    return firstValueFrom(
      stream$.pipe(timeout({ first: openingLimitMs, with: throwTimeoutError })),
    );
  }

  private openChosenMicrophone(): Observable<MediaStream> {
    return this.mediaStateQuery.selectAudioInputDevice().pipe(
      distinctUntilChanged(isSameChoice),
      switchMap((device) => this.openMicrophone(device)),
    );
  }

  /** Opens the chosen microphone. If that fails, opens any microphone. */
  private openMicrophone(device: MediaDevice | null): Observable<MediaStream> {
    if (!device) return this.openStream(anyMicrophone);
    return this.openStream(toAudioConstraints(device)).pipe(
      catchError((error: unknown) => {
        console.warn('[MediaDevicesController.openMicrophone]:', error);
        return this.openStream(anyMicrophone);
      }),
    );
  }

  /** Opens a stream. If the subscriber unsubscribes before the stream is open, stops the stream. */
  private openStream(constraints: MediaStreamConstraints): Observable<MediaStream> {
    return new Observable((subscriber) => {
      this.mediaDevices.getUserMedia(constraints).then(
        (stream) => {
          if (subscriber.closed) stopTracks(stream);
          else subscriber.next(stream);
        },
        (error: unknown) => subscriber.error(error),
      );
    });
  }
}

const anyMicrophone: MediaStreamConstraints = { audio: true, video: false };

function stopTracks(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop();
}

function toAudioConstraints({ deviceId, kind, label }: MediaDevice): MediaStreamConstraints {
  if (kind !== 'audioinput') {
    throw new Error(`getAudioConstraints: the device ${label}:${deviceId} is not an input device`);
  }
  // Without `exact`, the browser may open another microphone.
  return { audio: { deviceId: { exact: deviceId } }, video: false };
}
