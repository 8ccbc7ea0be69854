/*
 * Lets the user pick a device of one kind and hands the choice to the controller. The state query
 * supplies the chosen microphone, the chosen speaker and the list of all devices, and `kind`
 * selects which of them the menu shows. A choice is not stored here: it goes to the controller,
 * and the label follows what the state query reports.
 */
import { booleanAttribute, Component, computed, effect, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { MatMenu, MatMenuContent } from '@angular/material/menu';
import { DropdownSelectComponent } from '@ui-kit/menus/dropdown-select.component';
import { Subject } from 'rxjs';
import type { MediaDevice } from '../../devices/media-device.model';
import { MediaDevicesController } from '../../devices/media-devices.controller';
import { MediaDevicesStateQuery } from '../../devices/media-devices-state.query';
import { WebphoneSettingsDevicesComponent } from './webphone-settings-devices.component';

/** Menu for choosing the microphone or the speaker. */
@Component({
  selector: 'app-webphone-device-select',
  imports: [DropdownSelectComponent, MatMenu, MatMenuContent, WebphoneSettingsDevicesComponent],
  template: `
    <app-dropdown-select
      #field
      theme="dark"
      [menu]="menu"
      [closeMenu]="closeMenu$"
      [disabled]="disabled()"
      [buttonTestId]="'webphone-settings-' + kind()"
    >
      <span>{{ chosenDevice()?.label }}</span>
    </app-dropdown-select>
    <mat-menu #menu class="reset dark">
      <ng-template matMenuContent>
        @if (chosenDevice(); as chosenDevice) {
          <app-webphone-settings-devices
            [style.--field-width.px]="field.width"
            [activeMediaDevice]="chosenDevice"
            [mediaDevices]="devices()"
            (selectDevice)="changeDevice($event)"
          />
        }
      </ng-template>
    </mat-menu>
  `,
  styleUrl: './settings-select.scss',
})
export class DeviceSelectComponent {
  /**
   * Uses the browser's own device kinds, so it can be compared directly with the `kind` of a
   * device.
   */
  readonly kind = input.required<'audioinput' | 'audiooutput'>();
  readonly disabled = input(false, { transform: booleanAttribute });

  private readonly mediaDevicesController = inject(MediaDevicesController);
  private readonly mediaStateQuery = inject(MediaDevicesStateQuery);
  private readonly microphone = toSignal(this.mediaStateQuery.selectAudioInputDevice());
  private readonly speaker = toSignal(this.mediaStateQuery.selectAudioOutputDevice());
  /**
   * The empty list lets the filter below run before the devices are known.
   */
  private readonly allDevices = toSignal(this.mediaStateQuery.selectMediaDevices(), {
    initialValue: [],
  });
  /**
   * Undefined until the state has a device. The button then has no label, and the menu shows no
   * list.
   */
  protected readonly chosenDevice = computed(() =>
    this.kind() === 'audioinput' ? this.microphone() : this.speaker(),
  );
  protected readonly devices = computed(() =>
    this.allDevices().filter(({ kind }) => kind === this.kind()),
  );
  /**
   * Closes the menu from code, both after a choice and when the field becomes disabled.
   */
  protected readonly closeMenu$ = new Subject<void>();

  constructor() {
    // Disabling the field doesn't by itself close a menu that is already open, so this does it.
    effect(() => {
      if (this.disabled()) this.closeMenu$.next();
    });
  }

  protected changeDevice(device: MediaDevice): void {
    // The device's own kind is passed on. It equals `kind()`, because the list holds no other
    // devices.
    this.mediaDevicesController.updateMediaDevice(device.kind, device);
    this.closeMenu$.next();
  }
}
