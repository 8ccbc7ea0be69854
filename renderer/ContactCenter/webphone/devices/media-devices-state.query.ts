/*
 * Gives readers the device list and the current microphone and speaker as streams tied to the
 * loading state. It also supplies the start-up work: the base class receives a callback that
 * installs the change handler and then runs the loader.
 */
import { inject, Service } from '@angular/core';
import { BaseQuery } from '@core/store/base-query';
import { whenLoaded } from '@core/store/when-loaded';
import type { Observable } from 'rxjs';
import type { MediaDevice } from './media-device.model';
import { MediaDevicesStateActualizer } from './media-devices-state.actualizer';
import { MediaDevicesStateLoader } from './media-devices-state.loader';
import { type MediaDevicesState, MediaDevicesStateInternalService } from './media-devices.store';

@Service()
export class MediaDevicesStateQuery extends BaseQuery<MediaDevicesState> {
  constructor() {
    // Both are injected here because `inject` works only in an injection context, which the
    // callback may no longer have when it runs.
    const actualizer = inject(MediaDevicesStateActualizer);
    const loader = inject(MediaDevicesStateLoader);
    super(inject(MediaDevicesStateInternalService), () => {
      // Comes before loading, which may wait for the user's first click, so a device plugged in
      // during that wait is still noticed.
      actualizer.init();
      return loader.init();
    });
  }

  selectMediaDevices(): Observable<readonly MediaDevice[]> {
    return whenLoaded(this, this.select('mediaDevices'));
  }

  selectAudioInputDevice(): Observable<MediaDevice | null> {
    return whenLoaded(this, this.select('audioInputDevice'));
  }

  selectAudioOutputDevice(): Observable<MediaDevice | null> {
    return whenLoaded(this, this.select('audioOutputDevice'));
  }
}
