/*
 * Shows the period of a report and lets the user replace it through a date range picker. The
 * parent owns the period: open copies it into the picker's starting values, and apply and reset
 * emit a new one without storing it. Preset periods have dates that depend on the current time, so
 * the title and the changed state are also recalculated after each data load. The default period,
 * built from the profile and the user's time zone, serves both for the comparison and for the
 * reset.
 */
import { CdkTrapFocus } from '@angular/cdk/a11y';
import { CdkConnectedOverlay, CdkOverlayOrigin } from '@angular/cdk/overlay';
import { Component, computed, inject, input, output, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { ConfigStateQuery } from '@core/config/config-state.query';
import type { IsoText } from '@core/utils/iso-text.model';
import { DefaultPreferencesFactory } from '@data/reports/preferences/default-preferences.model';
import {
  getPeriodDates,
  isPresetPeriod,
  type ReportPeriod,
} from '@data/reports/report-period.model';
import { findFilter, type ReportProfile } from '@data/reports/report-profile.model';
import { DateRangePickerComponent } from '@ui-kit/date-time/range/date-range-picker.component';
import type { DateRangeSelection } from '@ui-kit/date-time/range/date-range-picker.model';
import { DropdownFilterButtonComponent } from '@ui-kit/filters/dropdown-filter-button.component';
import { IconCalendarComponent } from '@ui-kit/icons/icons.component';
import { DateTime } from 'luxon';
import { describePeriod, hasDefaultDates, toPeriod } from './date-filter.model';

/** Lets the user choose the period of a report and its time zone. */
@Component({
  selector: 'app-date-filter',
  imports: [
    CdkConnectedOverlay,
    CdkOverlayOrigin,
    CdkTrapFocus,
    DateRangePickerComponent,
    DropdownFilterButtonComponent,
    FormsModule,
    IconCalendarComponent,
  ],
  templateUrl: './date-filter.component.html',
  styleUrl: './date-filter.component.scss',
})
export class DateFilterComponent {
  readonly profile = input.required<ReportProfile>();
  readonly period = input.required<ReportPeriod>();
  readonly limitInDays = input<number | null>(null);
  /**
   * The time when the visible data was loaded. After each load, the dates of presets such as
   * "Today" are calculated again.
   */
  readonly lastUpdate = input<IsoText | null>(null);
  readonly dateChanged = output<ReportPeriod>();

  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly configStateQuery = inject(ConfigStateQuery);
  /**
   * An empty text stands in until the subscription limits are known. The period functions below
   * receive it in that case.
   */
  protected readonly accountCreated = this.configStateQuery.selectSignal(
    (query) => query.subscriptionLimits?.CreatedDateTime ?? '',
  );
  /**
   * An empty time zone in the profile also falls back to Luxon's zone.
   */
  private readonly userTimeZone = this.configStateQuery.selectSignal(
    (query) => query.getValue().profile?.timezone_id || DateTime.now().zoneName,
  );
  /**
   * Recalculated if the report or the user's time zone changes, so a reset uses the current values
   * of both.
   */
  private readonly defaultPeriod = computed(
    () =>
      DefaultPreferencesFactory({ profile: this.profile(), userTimeZone: this.userTimeZone() })
        .period,
  );
  /**
   * Undefined if the profile has no date filter or that filter doesn't list presets.
   */
  protected readonly presets = computed(() => findFilter(this.profile(), 'date')?.options?.presets);

  protected readonly title = computed(() => {
    // The value isn't used, but reading it makes the signal depend on it. A preset period stays
    // the same object after midnight, so without this line the cached title would keep yesterday's
    // dates.
    this.lastUpdate();
    return describePeriod(this.period(), this.accountCreated());
  });
  protected readonly isChanged = computed(() => {
    // Read for the same reason: both periods may depend on the current time, which signals can't
    // track.
    this.lastUpdate();
    return !hasDefaultDates(this.period(), this.defaultPeriod(), this.accountCreated());
  });

  /** The values that the date picker starts with. Null while the picker is closed. */
  protected readonly picker = signal<{
    dates: IsoText[];
    isFullDay: boolean;
    maxDate: IsoText;
  } | null>(null);
  /**
   * Null for a custom period, which has dates of its own instead of an id.
   */
  protected readonly presetId = computed(() => {
    const period = this.period();
    return isPresetPeriod(period) ? period.id : null;
  });

  protected open(): void {
    const period = this.period();
    // A snapshot taken on opening, so later changes of the period don't disturb the picker, and
    // the latest selectable date stays at the moment of opening. Presets count as full days. A
    // custom period has its own setting, which is read only after the preset check.
    this.picker.set({
      dates: getPeriodDates(period, this.accountCreated()),
      isFullDay: isPresetPeriod(period) || period.isFullDay,
      maxDate: DateTime.now().toISO(),
    });
    this.analyticsService.sendEvent('Period_Set', this.analyticsScreen.value);
  }

  protected close(): void {
    this.picker.set(null);
  }

  /**
   * The picker closes in any case. If toPeriod finds no period in the selection, nothing is
   * emitted and the report keeps its current one.
   */
  protected apply(selection: DateRangeSelection): void {
    this.close();
    const period = toPeriod(selection);
    if (period) this.dateChanged.emit(period);
  }

  /**
   * Goes through the same output as apply, so the parent handles a reset like any other choice.
   */
  protected reset(): void {
    this.dateChanged.emit(this.defaultPeriod());
  }
}
