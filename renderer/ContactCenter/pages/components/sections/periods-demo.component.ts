/*
 * Shows the date range picker directly on the page and again inside a menu. Applying a range in
 * the first one stores it in the selection signal, which is printed as JSON and gives the second
 * its dates, period, time zone and full-day flag. Undoing changes in the second closes the menu
 * through the #trigger reference.
 */
import { CdkTrapFocus } from '@angular/cdk/a11y';
import { JsonPipe } from '@angular/common';
import { Component, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { MatMenu, MatMenuContent, MatMenuTrigger } from '@angular/material/menu';
import {
  type DatePeriodPresetId,
  defaultPresetGroups,
} from '@ui-kit/date-time/date-period-presets.model';
import { DateRangePickerComponent } from '@ui-kit/date-time/range/date-range-picker.component';
import type { DateRangeSelection } from '@ui-kit/date-time/range/date-range-picker.model';
import { PopupBodyDirective } from '@ui-kit/popup/popup-body.directive';
import { DateTime } from 'luxon';
import { demoConfig } from './demo-config';

/**
 * With matMenuContent the picker is created when the menu opens, so it starts from the selection
 * held at that moment. Focus moves into it on creation and stays inside while it is open. The
 * optional chaining is needed because the selection is null until a range is first applied.
 */
@Component({
  selector: 'app-periods-demo',
  imports: [
    CdkTrapFocus,
    DateRangePickerComponent,
    FormsModule,
    JsonPipe,
    MatMenu,
    MatMenuContent,
    MatMenuTrigger,
    PopupBodyDirective,
  ],
  providers: [demoConfig],
  template: `
    <h2>Periods</h2>
    <div class="demo-panel light column">
      <app-date-range-picker
        isFullDay
        activePeriodId="7days"
        limitActionMessage="choose a breakdown with a larger timeframe than the current one"
        [presets]="presets"
        [minDate]="minDate"
        [maxDate]="maxDate"
        [limitInDays]="30"
        (apply)="selection.set($event)"
      />
      <output>{{ selection() | json }}</output>
    </div>
    <div class="demo-panel light">
      <button #trigger="matMenuTrigger" type="button" class="secondary" [matMenuTriggerFor]="menu">
        In a menu
      </button>
      <mat-menu #menu>
        <ng-template matMenuContent>
          <app-date-range-picker
            appPopupBody
            cdkTrapFocus
            cdkTrapFocusAutoCapture
            [presets]="presets"
            [isFullDay]="selection()?.fullDay"
            [activePeriodId]="selection()?.periodId"
            [timezoneId]="selection()?.timezoneId"
            [ngModel]="selection()?.dates"
            (undoChanges)="trigger.closeMenu()"
          />
        </ng-template>
      </mat-menu>
    </div>
  `,
})
export class PeriodsDemoComponent {
  /**
   * Each inner array is one group of presets. The spread builds a new outer array with 'all-time'
   * as a group in front, so the shared defaults are not changed.
   */
  protected readonly presets: DatePeriodPresetId[][] = [['all-time'], ...defaultPresetGroups];
  /**
   * Luxon counts months from 1, so this is 22 February 2024 at local midnight.
   */
  protected readonly minDate = DateTime.local(2024, 2, 22).toISO();
  /**
   * Taken once when the component is created; the limit doesn't move on while the page stays open.
   */
  protected readonly maxDate = DateTime.now().toISO();
  protected readonly selection = signal<DateRangeSelection | null>(null);
}
