/*
 * Adapts media devices to the general choice list, which knows only ids and titles, and turns the
 * chosen id back into the device for the parent.
 */
import { Component, computed, input, output } from '@angular/core';
import type { MediaDevice } from '../../devices/media-device.model';
import { WebphoneChoiceListComponent } from '../choice-list/webphone-choice-list.component';

@Component({
  selector: 'app-webphone-settings-devices',
  imports: [WebphoneChoiceListComponent],
  template: `
    <app-webphone-choice-list
      [choices]="choices()"
      [chosenId]="activeMediaDevice().deviceId"
      (chosen)="select($event)"
    />
  `,
})
export class WebphoneSettingsDevicesComponent {
  /**
   * Required, so the parent may create this component only once a device is chosen.
   */
  readonly activeMediaDevice = input.required<MediaDevice>();
  /** Devices of a single kind, for example microphones. */
  readonly mediaDevices = input.required<readonly MediaDevice[]>();
  readonly selectDevice = output<MediaDevice>();

  protected readonly choices = computed(() =>
    this.mediaDevices().map(({ deviceId, label }) => ({ id: deviceId, title: label })),
  );

  protected select(id: string): void {
    const device = this.mediaDevices().find(({ deviceId }) => deviceId === id);
    // Emits nothing if the device has left the list in the meantime.
    if (device) this.selectDevice.emit(device);
  }
}
