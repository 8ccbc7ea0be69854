/*
 * Renders a dropdown button with the label and number of the current business number, and a menu
 * of the numbers that have mayCall set. The webphone state supplies the current number, and the
 * business numbers query supplies the record behind it. The menu gets that number and the offered
 * list. When it reports a selection, or when the call stops being active, closeMenu$ tells the
 * dropdown to close.
 */
import { Component, computed, effect, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { MatMenu, MatMenuContent } from '@angular/material/menu';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { PhonePipe } from '@core/utils/pipes/phone.pipe';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import { DropdownSelectComponent } from '@ui-kit/menus/dropdown-select.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { Subject } from 'rxjs';
import { WebphoneStateQuery } from '../../state/webphone-state.query';
import { WebphoneItemQuery } from '../item-state/webphone-item.query';
import { WebphoneBusinessNumberMenuComponent } from './webphone-business-number-menu.component';

/** Shows the business number for outgoing calls, with a menu if the user has several numbers. */
@Component({
  selector: 'app-webphone-business-number',
  imports: [
    DropdownSelectComponent,
    MatMenu,
    MatMenuContent,
    PhonePipe,
    TooltipDirective,
    WebphoneBusinessNumberMenuComponent,
  ],
  template: `
    <app-dropdown-select
      theme="dark"
      menuCenter
      buttonTestId="webphone-business-number"
      [menu]="hasChoice() ? menu : null"
      [closeMenu]="closeMenu$"
      [disabled]="!isActiveCall()"
      [appTooltip]="hasChoice() ? 'Switch business number' : 'Business number'"
    >
      <span>{{ current()?.label }}</span>
      <span>{{ current()?.number | phone }}</span>
    </app-dropdown-select>
    <mat-menu #menu class="reset dark">
      <ng-template matMenuContent>
        <app-webphone-business-number-menu
          [activeBusinessNumber]="current()?.number"
          [businessNumbers]="offeredNumbers()"
          (businessNumberSelected)="closeMenuAndReport()"
        />
      </ng-template>
    </mat-menu>
  `,
  styles: `
    :host {
      display: inline-flex;
      min-width: 0;
    }
  `,
})
export class WebphoneBusinessNumberComponent {
  private readonly businessNumbersQuery = inject(BusinessNumbersQuery);
  private readonly webphoneStateQuery = inject(WebphoneStateQuery);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);

  protected readonly offeredNumbers = toSignal(
    this.businessNumbersQuery.selectAll({ filterBy: ({ mayCall }) => mayCall }),
    { initialValue: [] },
  );
  private readonly currentNumber = toSignal(this.webphoneStateQuery.businessNumber$);
  /**
   * The lookup isn't restricted to the offered numbers, so a current number without mayCall can
   * still show its label. The signal is undefined while there is no matching record, so readers
   * must allow for that.
   */
  protected readonly current = this.businessNumbersQuery.selectSignal((query) =>
    query.getEntity(this.currentNumber() ?? ''),
  );
  /**
   * With one number, 1 > 1 is false and the template passes null instead of a menu. The same
   * happens with the initial empty list.
   */
  protected readonly hasChoice = computed(() => this.offeredNumbers().length > 1);
  protected readonly isActiveCall = inject(WebphoneItemQuery).isActiveCall;
  /**
   * A plain Subject doesn't replay, so the request to close only reaches a dropdown that has
   * already subscribed.
   */
  protected readonly closeMenu$ = new Subject<void>();

  constructor() {
    // Reading the signal inside the effect makes it run again when the call's active state
    // changes, so an open menu doesn't outlive the active call.
    effect(() => {
      if (!this.isActiveCall()) this.closeMenuAndReport();
    });
  }

  protected closeMenuAndReport(): void {
    this.closeMenu$.next();
    this.analyticsService.sendEvent('Change_From_BN', this.analyticsScreen.value);
  }
}
