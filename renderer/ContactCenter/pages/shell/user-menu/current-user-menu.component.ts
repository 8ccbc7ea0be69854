/*
 * Connects the user menu to the button that opens it. The menu component exposes its Material menu
 * through a public signal, and the template passes that on to the user block, whose button acts as
 * the trigger. Opening the menu and recording the click are therefore independent of each other.
 */
import { Component, inject } from '@angular/core';
import { AnalyticsTabName } from '@core/analytics/analytics-names.model';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { UserQuestionComponent } from '../help/user-question.component';
import { SubMenuComponent } from './sub-menu.component';
import { UserBlockComponent } from './user-block.component';

/** The right end of the header, with the buttons for the user menu and for help. */
@Component({
  selector: 'app-current-user-menu',
  imports: [SubMenuComponent, UserBlockComponent, UserQuestionComponent],
  template: `
    <app-user-menu #userMenu />
    <app-user-block [menu]="userMenu.menu()" (click)="sendEvent()" />
    <span class="separator"></span>
    <app-user-question />
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: var(--space-l);
    }
    .separator {
      width: 1px;
      height: 48px;
      background: var(--border);
    }
  `,
})
export class CurrentUserMenuComponent {
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);

  /**
   * Runs when a click inside the user block bubbles up. The screen is read at that moment, so the
   * event names the current one.
   */
  protected sendEvent(): void {
    this.analyticsService.sendEvent('Nav_Menu', this.analyticsScreen.value, {
      Tab: AnalyticsTabName.Menu,
    });
  }
}
