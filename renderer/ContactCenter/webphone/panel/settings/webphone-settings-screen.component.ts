/*
 * Runs the sound settings of the idle softphone, including the ringtone preview and the test call.
 * The audio controller owns the chosen ringtone, and this class only asks it to change and reads
 * it back. A new choice is saved first, then the list closes, and a preview that is playing starts
 * again with the new sound. The preview uses the audio element of the template, whose own state
 * decides whether a click plays or stops.
 */
import { Component, effect, type ElementRef, inject, signal, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { MatMenu, MatMenuContent } from '@angular/material/menu';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { toLoggedError } from '@core/http/logged-error.model';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { RoundButtonComponent } from '@ui-kit/buttons/round-button.component';
import {
  IconPhoneComponent,
  IconPlayComponent,
  IconSpeakerComponent,
} from '@ui-kit/icons/icons.component';
import { DropdownSelectComponent } from '@ui-kit/menus/dropdown-select.component';
import { firstValueFrom, Subject } from 'rxjs';
import { WebphoneAudioController } from '../../controllers/webphone-audio.controller';
import { WebphoneCallMethodsController } from '../../controllers/webphone-call-methods.controller';
import { MediaDevicesStateQuery } from '../../devices/media-devices-state.query';
import { type Ringtone, RINGTONES } from '../../state/ringtone.model';
import { logFailure } from '../../state/webphone-error.model';
import { IconMicrophoneComponent, IconNoteComponent } from '../icons/webphone-icons.component';
import { WebphoneItemQuery } from '../item-state/webphone-item.query';
import { DeviceSelectComponent } from './device-select.component';
import { LevelSliderComponent } from './level-slider.component';
import { MicrophoneLevelComponent } from './microphone-level.component';
import { WebphoneSettingsRingsComponent } from './webphone-settings-rings.component';

/**
 * Sound settings, shown in the softphone while there is no call. The user can also test the
 * ringtone and the microphone here.
 */
@Component({
  selector: 'app-webphone-settings-screen',
  imports: [
    DeviceSelectComponent,
    DropdownSelectComponent,
    IconLabelDirective,
    IconMicrophoneComponent,
    IconNoteComponent,
    IconPhoneComponent,
    IconPlayComponent,
    IconSpeakerComponent,
    LevelSliderComponent,
    MatMenu,
    MatMenuContent,
    MicrophoneLevelComponent,
    RoundButtonComponent,
    WebphoneSettingsRingsComponent,
  ],
  templateUrl: './webphone-settings-screen.component.html',
  styleUrls: [
    './settings-block.scss',
    './settings-select.scss',
    './webphone-settings-screen.component.scss',
  ],
})
export class WebphoneSettingsScreenComponent {
  protected readonly audio = inject(WebphoneAudioController);
  private readonly webphoneCallMethodsController = inject(WebphoneCallMethodsController);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly player = viewChild.required<ElementRef<HTMLAudioElement>>('player');

  protected readonly rings = RINGTONES;
  /**
   * Undefined until the controller reports a ringtone.
   */
  protected readonly activeRing = toSignal(this.audio.selectRing());
  protected readonly microphone = toSignal(inject(MediaDevicesStateQuery).selectAudioInputDevice());
  protected readonly isActiveCall = inject(WebphoneItemQuery).isActiveCall;
  protected readonly isPlaying = signal(false);
  protected readonly closeRings$ = new Subject<void>();

  constructor() {
    // Closes an open list of ringtones as soon as the item is no longer active.
    effect(() => {
      if (!this.isActiveCall()) this.closeRings$.next();
    });
  }

  protected async selectRing(ring: Ringtone): Promise<void> {
    try {
      await this.audio.setRing(ring);
    } catch (error) {
      // Leave the list open with the old ringtone still selected.
      console.error('[WebphoneSettingsScreenComponent.selectRing]:', toLoggedError(error));
      // Returning here also keeps a running preview on the old ringtone, which is still the chosen
      // one.
      return;
    }
    this.closeRings$.next();
    // Without the force, `checkAudio` would take the running preview for one that the user wants
    // to stop, and would only pause it.
    const mustRestart = true;
    if (this.isPlaying()) await this.checkAudio(mustRestart);
  }

  /** Plays or stops the chosen ringtone. With `force`, restarts it if it is already playing. */
  protected async checkAudio(force = false): Promise<void> {
    const player = this.player().nativeElement;
    // Asks the player itself, because it knows at once whether it has been started.
    const isPlaying = !player.paused;
    const hasUserClickedStop = isPlaying && !force;
    if (hasUserClickedStop) {
      player.pause();
      return;
    }
    // Takes the current ringtone once and doesn't follow later changes. `selectRing` has waited
    // for the save before it gets here.
    const ring = await firstValueFrom(this.audio.selectRing());
    if (!ring) return;
    // Setting the source interrupts a sound that is still starting. The earlier `play()` then
    // rejects with an AbortError, which the handler below ignores.
    player.src = ring.path;
    await player.play().catch((error: unknown) => {
      // The user stopped the ringtone or chose another one.
      if (error instanceof DOMException && error.name === 'AbortError') return;
      console.error('[WebphoneSettingsScreenComponent.checkAudio]:', error);
      // After a failed load the player can still count as not paused. Pausing it makes the next
      // click try again instead of merely stopping.
      player.pause();
    });
  }

  /**
   * Starts a test call that plays back the user's own voice. If the call is refused, the softphone
   * already shows the reason.
   */
  protected call(): void {
    // Sent before the call starts, so refused attempts are counted too.
    this.analyticsService.sendEvent('Make_Test_Call', this.analyticsScreen.value);
    // Not awaited, so the click handler returns at once.
    void logFailure(this.webphoneCallMethodsController.call({ uri: 'sip:echo@widget' }));
  }
}
