/*
 * Lets the user turn the national do-not-call check on or off after a confirmation, and shows a
 * countdown while a change is blocked. The stored settings determine the switch's position: a
 * click leads to a dialog and then to the service, and the switch moves only when the settings in
 * the store change. A clock signal drives the countdown, which disables the switch until it ends.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { MAT_SLIDE_TOGGLE_DEFAULT_OPTIONS, MatSlideToggle } from '@angular/material/slide-toggle';
import { toLoggedError } from '@core/http/logged-error.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { DurationPipe } from '@core/utils/pipes/duration.pipe';
import { isCheckOn, secondsUntilChange } from '@data/fdnc-settings/fdnc-settings.model';
import { FdncSettingsQuery } from '@data/fdnc-settings/fdnc-settings.query';
import { FdncSettingsService } from '@data/fdnc-settings/fdnc-settings.service';
import { ModalService } from '@ui-kit/modal/modal.service';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { map, timer } from 'rxjs';
import { DncTexts } from './dnc-texts.model';

/** A switch for checking dialing lists against the national do-not-call registry. */
@Component({
  selector: 'app-fdnc-settings',
  imports: [DurationPipe, MatSlideToggle, TooltipDirective],
  template: `
    <span class="switch" [class.counting]="secondsLeft() > 0">
      <span
        appTooltip="Brevane is integrated with the scrubbing services to verify your dialing lists against “Do Not Call” lists and reduce the risk of TCPA and DNC violations and lawsuits."
        appTooltipPosition="bottom"
      >
        <mat-slide-toggle
          hideIcon
          aria-label="National DNC list scrubber"
          [checked]="checked()"
          [disabled]="isBlocked()"
          (toggleChange)="changeSetting()"
        />
      </span>
      @if (secondsLeft() > 0) {
        <time role="timer">{{ secondsLeft() | duration }}</time>
      }
    </span>
    National DNC list scrubber
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: var(--space-s);
    }
    .switch {
      display: flex;
      align-items: center;
      gap: var(--space-s);

      &.counting {
        padding: 2px var(--space-s) 2px 2px;
        border-radius: var(--radius-round);
        background: var(--tint-pressed);
      }
    }
    time {
      font: var(--text-small-strong);
      font-variant-numeric: tabular-nums;
    }
  `,
  // Stops Material's switch from toggling on click, because it must only move once the setting has
  // been saved.
  viewProviders: [
    { provide: MAT_SLIDE_TOGGLE_DEFAULT_OPTIONS, useValue: { disableToggleValue: true } },
  ],
})
export class FdncSettingsComponent {
  private readonly fdncSettingsService = inject(FdncSettingsService);
  private readonly modalService = inject(ModalService);
  private readonly toastNotificationsService = inject(ToastNotificationsService);

  private readonly settings = inject(FdncSettingsQuery).selectSignal((query) => query.getValue());
  /**
   * Ticks at once and then every 500 ms. Timers fire slightly late, so a one-second step could now
   * and then skip a number in the countdown. `toSignal` ends the timer when the component is
   * destroyed.
   */
  private readonly now = toSignal(timer(0, 500).pipe(map(() => Date.now())), {
    initialValue: Date.now(),
  });

  /**
   * Derived from the store rather than from the click, so a cancelled or failed change leaves the
   * switch where it was.
   */
  protected readonly checked = computed(() => isCheckOn(this.settings()));
  /**
   * Reading `now` makes this recompute on each tick. Without it, the countdown would stand still
   * until the settings change.
   */
  protected readonly secondsLeft = computed(() => secondsUntilChange(this.settings(), this.now()));
  /**
   * 'Forced' blocks the switch even without a countdown. Otherwise 30 seconds left block it and 0
   * frees it.
   */
  protected readonly isBlocked = computed(
    () => this.settings().checkFdncForCampaignsMode === 'Forced' || this.secondsLeft() > 0,
  );

  protected async changeSetting(): Promise<void> {
    // Captured before the dialog opens, so the dialog's text, the saved value and the toast agree
    // even if the settings change while the user decides.
    const willBeOn = !this.checked();
    const { fdnc } = DncTexts;
    const isConfirmed = await this.modalService.ask({
      title: willBeOn ? fdnc.enablingTitle : fdnc.disablingTitle,
      description: willBeOn ? fdnc.enablingDescription : fdnc.disablingDescription,
      confirmText: 'Yes, continue',
      cancelText: 'Cancel',
    });
    if (!isConfirmed) return;
    try {
      await this.fdncSettingsService.update(willBeOn);
    } catch (error) {
      console.error('[FdncSettingsComponent.changeSetting]:', toLoggedError(error));
      this.toastNotificationsService.openDefaultError();
      // Without this return, the success toast would follow the error toast.
      return;
    }
    this.toastNotificationsService.openSuccess(
      `National DNC list scrubber ${willBeOn ? 'enabled' : 'disabled'}`,
    );
  }
}
