/*
 * Opens the sound settings in one of two ways, depending on whether the item has a call. With a
 * call, the menu trigger opens the popup by itself, and the click handler only reports the event.
 * Without one, the trigger has no menu, and the handler switches the settings state of the item,
 * which is also what marks the button as pressed. Focus then moves to the settings screen once it
 * has been rendered.
 */
import {
  afterNextRender,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  Injector,
  viewChild,
} from '@angular/core';
import { MatMenu, MatMenuContent, MatMenuTrigger } from '@angular/material/menu';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { RoundButtonComponent } from '@ui-kit/buttons/round-button.component';
import { IconSettingsComponent } from '@ui-kit/icons/icons.component';
import { WebphoneItemStateService } from '../item-state/webphone-item-state.service';
import { WebphoneItemQuery } from '../item-state/webphone-item.query';
import { WebphoneSettingsMenuComponent } from './webphone-settings-menu.component';

/** Button that opens the sound settings: a menu during a call, and a screen in the idle card. */
@Component({
  selector: 'app-webphone-settings',
  imports: [
    IconLabelDirective,
    IconSettingsComponent,
    MatMenu,
    MatMenuContent,
    MatMenuTrigger,
    RoundButtonComponent,
    WebphoneSettingsMenuComponent,
  ],
  template: `
    <button
      type="button"
      app-round-button
      dark
      appIconLabel="Settings"
      matTooltipPosition="above"
      [class.open]="isScreenVisible()"
      [size]="32"
      [attr.aria-pressed]="hasCall() ? null : isScreenVisible()"
      [disabled]="!isActiveCall()"
      [matMenuTriggerFor]="hasCall() ? menu : null"
      (click)="showSettings()"
    >
      <app-icon-settings icon />
    </button>
    <mat-menu #menu aria-label="Sound settings" class="reset" xPosition="before" yPosition="above">
      <ng-template matMenuContent>
        <app-webphone-settings-menu (hideSettings)="trigger().closeMenu()" />
      </ng-template>
    </mat-menu>
  `,
  styleUrl: './settings-button.scss',
})
export class WebphoneSettingsComponent {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);
  private readonly webphoneItemQuery = inject(WebphoneItemQuery);
  private readonly webphoneItemService = inject(WebphoneItemStateService);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);
  protected readonly trigger = viewChild.required(MatMenuTrigger);
  protected readonly isActiveCall = this.webphoneItemQuery.isActiveCall;
  /**
   * Chooses between the two ways: the template gives the trigger a menu only when this is true.
   */
  protected readonly hasCall = computed(() => this.webphoneItemQuery.item().callid !== null);
  protected readonly isScreenVisible = computed(
    () => this.webphoneItemQuery.item().settingsState === 'visible',
  );

  constructor() {
    // A disabled button doesn't close a menu that is already open, so it is closed here when the
    // item stops being active.
    effect(() => {
      if (!this.isActiveCall()) this.trigger().closeMenu();
    });
  }

  /** Shows or hides the idle card's settings. During a call, the button opens a menu instead. */
  protected showSettings(): void {
    // Sent on every click, so hiding the screen is reported as well.
    this.analyticsService.sendEvent('View_Settings', this.analyticsScreen.value);
    if (this.hasCall()) return;
    // Read before the update, because `isScreenVisible` follows the state and would give the
    // opposite answer afterwards.
    const isOpening = !this.isScreenVisible();
    this.webphoneItemService.updateSettingsState(isOpening ? 'visible' : 'hidden');
    // The screen isn't in the page until the new state has been rendered. A click handler runs
    // outside an injection context, so the injector has to be passed along.
    if (isOpening) afterNextRender(() => this.focusSettingsScreen(), { injector: this.injector });
  }

  private focusSettingsScreen(): void {
    // The screen is not inside this component but elsewhere in the same card, so the search goes
    // up to the card and down again. If either is missing, the focus stays where it is.
    const card = this.element.closest('app-webphone-item');
    card
      ?.querySelector<HTMLElement>('app-webphone-settings-screen button')
      ?.focus({ preventScroll: true });
  }
}
