/*
 * Offers the microphone and speaker settings in a popup while a call goes on. The sliders read
 * their values from the audio controller and write each change straight back, so there is nothing
 * to confirm or save. The microphone also gets a level display and a device list, while the
 * speaker has only its volume. The component can't close itself: it emits `hideSettings`, and the
 * parent closes the menu around it.
 */
import { CdkTrapFocus } from '@angular/cdk/a11y';
import { afterNextRender, Component, ElementRef, inject, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { RoundButtonComponent } from '@ui-kit/buttons/round-button.component';
import { IconSettingsComponent, IconSpeakerComponent } from '@ui-kit/icons/icons.component';
import { PopupBodyDirective } from '@ui-kit/popup/popup-body.directive';
import { WebphoneAudioController } from '../../controllers/webphone-audio.controller';
import { MediaDevicesStateQuery } from '../../devices/media-devices-state.query';
import { IconMicrophoneComponent } from '../icons/webphone-icons.component';
import { DeviceSelectComponent } from './device-select.component';
import { LevelSliderComponent } from './level-slider.component';
import { MicrophoneLevelComponent } from './microphone-level.component';

/** Menu with the sound settings that are available during a call. */
@Component({
  selector: 'app-webphone-settings-menu',
  imports: [
    DeviceSelectComponent,
    IconMicrophoneComponent,
    IconSettingsComponent,
    IconSpeakerComponent,
    LevelSliderComponent,
    MicrophoneLevelComponent,
    RoundButtonComponent,
  ],
  template: `
    <section>
      <h5>
        <app-icon-microphone class="icon--16px" role="img" aria-label="Microphone icon" />
        Microphone
      </h5>
      <app-webphone-level-slider
        label="Microphone"
        [value]="audio.getMicrophoneGain()"
        (valueChange)="audio.setMicrophoneGain($event)"
      />
      <!-- Create a new component for each microphone, because a level
           component can't switch microphones. -->
      @for (device of [microphone()]; track device?.deviceId) {
        <app-webphone-microphone-level [indicatorCount]="8" />
      }
      <app-webphone-device-select kind="audioinput" />
    </section>
    <section>
      <h5>
        <app-icon-speaker class="icon--16px" role="img" aria-label="Phone speaker icon" />
        Phone speaker
      </h5>
      <app-webphone-level-slider
        label="Phone speaker"
        [value]="audio.getSpeakerVolume()"
        (valueChange)="audio.setSpeakerVolume($event)"
      />
    </section>
    <button
      type="button"
      app-round-button
      dark
      class="open"
      aria-label="Close"
      [size]="32"
      (click)="hideSettings.emit()"
    >
      <app-icon-settings icon />
    </button>
  `,
  styleUrls: [
    './settings-block.scss',
    './settings-button.scss',
    './webphone-settings-menu.component.scss',
  ],
  hostDirectives: [CdkTrapFocus, PopupBodyDirective],
  host: { class: 'dark' },
})
export class WebphoneSettingsMenuComponent {
  protected readonly audio = inject(WebphoneAudioController);
  /**
   * Undefined until the state reports a device. The level display is keyed by the device's id, so
   * a new id here destroys the old display, which releases its microphone, and creates another.
   */
  protected readonly microphone = toSignal(inject(MediaDevicesStateQuery).selectAudioInputDevice());
  readonly hideSettings = output();

  constructor() {
    // Read here rather than in the callback, because `inject` works only while the component is
    // being constructed.
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // Replace the surrounding element's role "menu", because it contains sliders and lists, not
    // menu items.
    afterNextRender(() => {
      // The element is outside this component's own template, so it is searched for among the
      // ancestors. Without such an ancestor nothing happens.
      element.closest('[role=menu]')?.setAttribute('role', 'dialog');
      // The sliders don't exist yet in the constructor, hence the wait for the render. The first
      // input is the microphone slider, so keyboard users start there.
      element.querySelector('input')?.focus();
    });
  }
}
