/*
 * Translates between the campaign's stored dates, which are exact moments, and the calendar days
 * that the user sees in the campaign's time zone. `settings` feeds the derived period, limits and
 * day counts, and the handlers write through `CampaignEditorService`, so a change reaches the
 * display through the query. A picked day is stored as its first moment for the start and its last
 * moment for the end. If one date passes the other, the handlers move the other along, and an
 * effect removes an expired end from an unfinished campaign.
 */
import { booleanAttribute, Component, computed, effect, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormsModule } from '@angular/forms';
import { ConfigStateQuery } from '@core/config/config-state.query';
import type { IsoText } from '@core/utils/iso-text.model';
import type { BusinessDay, WeekDay } from '@data/campaigns/campaign.model';
import { DateInputComponent } from '@ui-kit/date-time/fields/date-input.component';
import { ChoiceMenuComponent } from '@ui-kit/menus/choice-menu.component';
import { DropdownSelectComponent } from '@ui-kit/menus/dropdown-select.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { DateTime } from 'luxon';
import { startedText } from '../dialer/dialing-fields.model';
import { CampaignEditorQuery } from '../state/campaign-editor.query';
import { CampaignEditorService } from '../state/campaign-editor.service';
import { CampaignEditorStepGeneralBdComponent } from './campaign-editor-step-general-bd.component';
import {
  countBusinessDays,
  getPeriodLimits,
  isDayInPeriod,
  toZone,
  toEndOfDay,
  toStartOfDay,
} from './schedule.model';

const DESCRIPTION_MAX_LENGTH = 200;

/**
 * Lets the user edit the campaign's description, its first and last day, and its business hours.
 */
@Component({
  selector: 'app-campaign-editor-step-settings',
  imports: [
    CampaignEditorStepGeneralBdComponent,
    ChoiceMenuComponent,
    DateInputComponent,
    DropdownSelectComponent,
    FormsModule,
    TooltipDirective,
  ],
  templateUrl: './campaign-editor-step-settings.component.html',
  styleUrl: './campaign-editor-step-settings.component.scss',
})
export class CampaignEditorStepSettingsComponent {
  readonly loading = input(false, { transform: booleanAttribute });

  private readonly campaignEditorQuery = inject(CampaignEditorQuery);
  private readonly campaignEditorService = inject(CampaignEditorService);
  private readonly configStateQuery = inject(ConfigStateQuery);

  protected readonly DESCRIPTION_MAX_LENGTH = DESCRIPTION_MAX_LENGTH;
  protected readonly unavailableText = 'Setting available for any campaign status except Running';

  protected readonly settings = toSignal(
    this.campaignEditorQuery.selectUpdate(({ generalSettings }) => generalSettings),
  );
  private readonly campaignState = toSignal(
    this.campaignEditorQuery.selectCurrentCampaign(({ state }) => state),
  );
  protected readonly isEditable = toSignal(this.campaignEditorQuery.isCurrentCampaignEditable());
  private readonly isInProgress = toSignal(this.campaignEditorQuery.isCurrentCampaignRunning());
  /** The reason why the campaign's first day can't be changed, or null if it can be. */
  protected readonly startLock = computed(() => {
    // Checked first, so the general reason wins over the one for a started campaign. An
    // `isEditable` that has no value yet also counts as locked.
    if (!this.isEditable()) return this.unavailableText;
    return this.isInProgress() ? startedText : null;
  });

  private readonly userTimezone = toSignal(this.configStateQuery.selectUserTimezone());
  private readonly timezones = toSignal(this.configStateQuery.selectTimezones());
  protected readonly timezoneChoices = computed(() =>
    (this.timezones() ?? []).map(({ Id, Name }) => ({ id: Id, label: Name })),
  );
  protected readonly timezone = computed(() => this.settings()?.businessHours.timezone ?? 'utc');
  /**
   * Falls back to the id while the list of time zones is missing or doesn't contain it, so the
   * label isn't blank.
   */
  protected readonly timezoneName = computed(() => {
    const id = this.timezone();
    return this.timezones()?.find(({ Id }) => Id === id)?.Name ?? id;
  });
  protected readonly isProfileTimezone = computed(() => this.timezone() === this.userTimezone());

  private readonly period = computed(() => {
    const { start, end } = this.settings() ?? {};
    return { start, end };
  });
  /**
   * A date that isn't set becomes null. As an example, the stored moment 2026-03-10T05:00:00Z is
   * shown in America/Chicago as midnight on March 10.
   */
  protected readonly shownPeriod = computed(() => ({
    start: toZone(this.timezone(), this.period().start),
    end: toZone(this.timezone(), this.period().end),
  }));
  protected readonly limits = computed(() =>
    getPeriodLimits(this.period(), this.timezone(), DateTime.now()),
  );
  protected readonly week = computed(() => this.settings()?.businessHours.weekSchedule ?? []);
  /**
   * Counts the enabled weekdays within the period, and gives 0 while either date is missing. With
   * Monday to Friday enabled, a period from Friday to the next Monday counts 2.
   */
  protected readonly businessDays = computed(() => {
    const { start, end } = this.shownPeriod();
    return start && end ? countBusinessDays({ start, end }, this.week()) : 0;
  });

  constructor() {
    // Runs again when the period or the campaign's state changes, and also on a change of time
    // zone once the check below has been passed. After the end has been cleared, the next run
    // returns early, so the effect doesn't keep triggering itself.
    effect(() => {
      const { end } = this.period();
      const state = this.campaignState();
      const isUnfinished = state === 'Draft' || state === 'Incomplete';
      if (!end || !isUnfinished) return;
      const startOfToday = DateTime.now().setZone(this.timezone()).startOf('day');
      // A stored end is the last millisecond of its day. Yesterday's end therefore lies before the
      // start of today and is cleared, while an end of today is later and stays.
      const isEndInPast = DateTime.fromISO(end) <= startOfToday;
      if (isEndInPast) this.campaignEditorService.setEndDate(undefined);
    });
  }

  protected onDescriptionChange(description: string): void {
    this.campaignEditorService.setDescription(description);
  }

  /** Changes the time zone but keeps the displayed dates, so May 5 stays May 5. */
  protected onTimezoneChange(timezone: string): void {
    // Read the days before `setTimezone`, since `shownPeriod` would afterwards convert the same
    // moments to the new zone. Midnight on March 10 in Tokyo, for instance, is still March 9 in
    // Chicago.
    const { start, end } = this.shownPeriod();
    if (start) this.campaignEditorService.setStartDate(toStartOfDay(start, timezone));
    if (end) this.campaignEditorService.setEndDate(toEndOfDay(end, timezone));
    this.campaignEditorService.setTimezone(timezone);
  }

  protected changeStart(date: IsoText | null): void {
    const { end } = this.shownPeriod();
    const start = toStartOfDay(date, this.timezone());
    this.campaignEditorService.setStartDate(start);
    // If the end is May 5 and the user picks May 10 as the start, the end moves to the last moment
    // of May 10, which leaves a period of one day. Picking May 5 itself moves nothing. A cleared
    // start leaves the end alone.
    if (start && end && DateTime.fromISO(end) < DateTime.fromISO(start)) {
      this.campaignEditorService.setEndDate(toEndOfDay(start, this.timezone()));
    }
  }

  protected changeEnd(date: IsoText | null): void {
    const { start } = this.shownPeriod();
    const end = toEndOfDay(date, this.timezone());
    this.campaignEditorService.setEndDate(end);
    // The reverse of `changeStart`: with a start of May 5, picking May 3 as the end moves the
    // start to the beginning of May 3.
    if (start && end && DateTime.fromISO(start) > DateTime.fromISO(end)) {
      this.campaignEditorService.setStartDate(toStartOfDay(end, this.timezone()));
    }
  }

  protected onBusinessDayChange(index: number, day: BusinessDay): void {
    // The cast checks nothing at runtime, so the caller must pass an index that is a valid
    // `WeekDay`.
    this.campaignEditorService.setBusinessHours(index as WeekDay, day, this.week());
  }

  /** Returns the reason why a weekday's business hours can't be changed, or null if they can be. */
  protected getDayLockReason(index: number): string | null {
    if (!this.isEditable()) return this.unavailableText;
    // For a period from Monday to Wednesday, only 1, 2 and 3 are free and Thursday, 4, gets the
    // reason. Without both dates, no weekday is locked by the period.
    return isDayInPeriod(index, this.period(), this.timezone())
      ? null
      : "The campaign's dates don't include this day of the week";
  }
}
