/*
 * Holds the unapplied selection in one `draft` signal and sends each change through the pure
 * functions of the model, which return a new draft. Form values, inputs, presets, calendar clicks
 * and typed fields all write to that draft; limits, messages and the calendar configuration are
 * derived from it and from the inputs. Code that needs dates in the chosen time zone reads
 * `dates`, because the draft itself may still carry another offset. The form control and `apply`
 * receive dates only in `onApply`.
 */
import {
  booleanAttribute,
  Component,
  computed,
  DOCUMENT,
  effect,
  inject,
  input,
  linkedSignal,
  output,
  type Signal,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { type ControlValueAccessor, FormsModule, NG_VALUE_ACCESSOR } from '@angular/forms';
import { MatMenuTrigger } from '@angular/material/menu';
import { MatSlideToggle } from '@angular/material/slide-toggle';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { combineDateAndTime, isToday } from '@core/utils/date-utils.model';
import { filterTruthy } from '@core/utils/stream-operators.model';
import { isDefined } from '@core/utils/value-utils.model';
import { WarningMarkButtonComponent } from '@ui-kit/buttons/warning-mark-button.component';
import { ArrowKeysDirective } from '@ui-kit/directives/arrow-keys.directive';
import {
  IconCheckComponent,
  IconChevronDownComponent,
  IconCloseComponent,
} from '@ui-kit/icons/icons.component';
import { ChoiceMenuComponent } from '@ui-kit/menus/choice-menu.component';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { DateTime } from 'luxon';
import { debounceTime, filter, firstValueFrom, map, type Observable, Subject } from 'rxjs';
import { DatePickerItemComponent } from '../calendar/date-picker-item.component';
import type { DatePickerItemConfig } from '../calendar/date-picker-item.model';
import { datePeriodPresets, type DatePeriodPresetId } from '../date-period-presets.model';
import { type DateList, type DateText, toDay } from '../days.model';
import { DateInputComponent } from '../fields/date-input.component';
import { TimeInputComponent } from '../fields/time-input.component';
import { DatePickerSynchronizerComponent } from './date-picker-synchronizer.component';
import { DateRangePickerAnalyticsService } from './date-range-picker-analytics.service';
import {
  completeDraft,
  type DateRangeSelection,
  editDates,
  editEndTime,
  emptyDraft,
  isPeriodAvailable,
  isRangeAllowed,
  moveToZone,
  replaceNowWithEndOfDay,
  selectDays,
  showInZone,
  switchFullDay,
  wasEndLimitedToNow,
} from './date-range-picker.model';

type RangeField = 'firstDate' | 'firstTime' | 'lastDate' | 'lastTime';

/**
 * Delays a new limit until the time field shows the new time. Otherwise the field would apply the
 * limit to the old time. Removing a limit takes effect immediately.
 */
function delayLimit(findLimit: () => DateText | null): Signal<DateText | null> {
  // `toObservable` and `toSignal` need an injection context, so this function can only be called
  // while the component is being constructed, as the field initializers do.
  const limit = computed(findLimit);
  const delayedLimit = toSignal(toObservable(limit).pipe(debounceTime(50)), { initialValue: null });
  // A null limit wins at once. When a limit changes from null to 18:00, the result stays null
  // until the limit has been stable for 50 ms, then becomes 18:00.
  return computed(() => limit() && delayedLimit());
}

/**
 * Lets the user choose the period for a report, either as a preset or as two dates. The choice
 * takes effect only when the user clicks "Apply".
 */
@Component({
  selector: 'app-date-range-picker',
  imports: [
    ArrowKeysDirective,
    ChoiceMenuComponent,
    CutTextDirective,
    DateInputComponent,
    DatePickerItemComponent,
    DatePickerSynchronizerComponent,
    FormsModule,
    IconCheckComponent,
    IconChevronDownComponent,
    IconCloseComponent,
    MatMenuTrigger,
    MatSlideToggle,
    TimeInputComponent,
    TooltipDirective,
    WarningMarkButtonComponent,
  ],
  templateUrl: './date-range-picker.component.html',
  styleUrl: './date-range-picker.component.scss',
  providers: [
    DateRangePickerAnalyticsService,
    { provide: NG_VALUE_ACCESSOR, useExisting: DateRangePickerComponent, multi: true },
  ],
})
export class DateRangePickerComponent implements ControlValueAccessor {
  readonly minDate = input<DateText | null>();
  readonly maxDate = input<DateText | null>();
  /** The longest range allowed. 0 means no limit. */
  readonly limitInDays = input<number | null>();
  /** Completes messages such as "To select a period beyond 30 days, …". */
  readonly limitActionMessage = input<string>();
  /** The selected preset. To select a preset initially, also set `isFullDay`. */
  readonly activePeriodId = input<DatePeriodPresetId | null>();
  readonly presets = input<readonly (readonly DatePeriodPresetId[])[] | null>();
  readonly isFullDay = input(false, { transform: booleanAttribute });
  readonly timezoneId = input<string | null>();

  readonly apply = output<DateRangeSelection>();
  readonly undoChanges = output();

  private readonly configQuery = inject(ConfigStateQuery);
  private readonly analyticsService = inject(DateRangePickerAnalyticsService);
  private readonly document = inject(DOCUMENT);
  /**
   * Does nothing until the forms API registers a callback, so "Apply" also works without a form
   * control.
   */
  private onChange = (_dates: DateList): void => {};
  private onTouched = (_dates: DateList): void => {};

  private readonly timezones = toSignal(this.configQuery.selectTimezones(), { initialValue: [] });
  protected readonly timezoneChoices = computed(() =>
    this.timezones().map(({ Id, Name }) => ({
      id: Id,
      label: Name,
      testId: `date-range-picker-timezone-${Id}`,
    })),
  );
  private readonly userTimezoneId = toSignal(this.configQuery.selectUserTimezone());
  /** The time zone that the parent component or the user chose last. */
  private readonly wantedTimezoneId = linkedSignal<string | null | undefined, string>({
    source: this.timezoneId,
    // An empty id from the parent keeps the previous zone, including one that the user set,
    // instead of resetting it.
    computation: (id, previous) => id || previous?.value || '',
  });
  /**
   * Is an empty string until a zone is known. `moveToZone` and `showInZone` then return the dates
   * unchanged.
   */
  protected readonly chosenTimezoneId = computed(
    () => this.wantedTimezoneId() || this.userTimezoneId() || '',
  );
  protected readonly isCurrentUserTimezone = computed(
    () => this.chosenTimezoneId() === this.userTimezoneId(),
  );
  protected readonly currentTimezone = computed(() =>
    this.timezoneChoices().find(({ id }) => id === this.chosenTimezoneId()),
  );

  protected readonly draft = signal(emptyDraft);
  /** The draft's dates, moved to the chosen time zone. The local times stay the same. */
  protected readonly dates = computed(() =>
    moveToZone(this.draft().dates, this.chosenTimezoneId()),
  );

  /**
   * Unlike `dates`, the bounds are fixed points in time, so their local day can change: 20:00 on
   * March 5 at -05:00 becomes 10:00 on March 6 in Tokyo.
   */
  protected readonly bounds = computed(() => ({
    minDate: showInZone(this.minDate(), this.chosenTimezoneId()),
    maxDate: showInZone(this.maxDate(), this.chosenTimezoneId()),
  }));
  protected readonly datePickerItemConfig = computed<DatePickerItemConfig>(() => ({
    ...this.bounds(),
    valueCount: 2,
    timezone: this.chosenTimezoneId(),
  }));
  /**
   * Reading this before the view has been created throws an error, so call `updateCalendars` only
   * in response to user input.
   */
  private readonly calendars = viewChild.required(DatePickerSynchronizerComponent);
  /**
   * Doesn't replay: a date sent while nobody is subscribed is lost.
   */
  protected readonly moveToDate = new Subject<DateText>();

  /**
   * Ids without a matching preset are dropped, but their group stays, even if it ends up empty.
   */
  protected readonly presetGroups = computed(() =>
    (this.presets() ?? []).map((ids) =>
      ids
        .map((id) => datePeriodPresets.get(id))
        .filter(isDefined)
        .map((preset) => ({
          id: preset.id,
          name: preset.name,
          isAvailable: isPeriodAvailable(preset, this.limitInDays(), this.chosenTimezoneId()),
        })),
    ),
  );
  /**
   * Checks the completed draft, because that is what `onApply` sends. With a limit of 30, a lone
   * start counts as one whole day and is allowed, but an empty draft is not. Without a limit, an
   * empty draft is allowed too.
   */
  protected readonly isApplyAllowed = computed(() =>
    isRangeAllowed(completeDraft(this.draft()).dates, this.limitInDays()),
  );
  protected readonly periodsLimitMessage = computed(() => {
    const action = this.limitActionMessage();
    return action && `To select a period beyond ${this.limitInDays()} days, ${action}`;
  });
  protected readonly applyLimitMessage = computed(() => {
    const action = this.limitActionMessage();
    return (
      action &&
      `To apply changes, select a period within ${this.limitInDays()} days. For longer periods, ${action}`
    );
  });

  /** If the range is a single day, the start time can't be later than the end time. */
  protected readonly maxStartTime = delayLimit(() => {
    // With March 5, 9:00 to 18:00, the start is limited to 18:00. If the end is on March 6, there
    // is no limit.
    const [start, end] = this.dates();
    const isSingleDay = !!start && !!end && toDay(start) === toDay(end);
    return isSingleDay && !this.draft().isFullDay ? end : null;
  });
  /** If the range ends today, the end time can't be later than the current minute. */
  protected readonly maxEndTime = delayLimit(() => {
    // A full-day range is exempt, because its end at 23:59:59.999 is meant to lie later than the
    // current minute.
    const end = this.dates()[1];
    const isLimited = !!end && !this.draft().isFullDay && isToday(end);
    return isLimited ? DateTime.now().setZone(this.chosenTimezoneId()).toISO() : null;
  });

  /**
   * Must be declared before the focus controls, whose initializers read it.
   */
  private readonly fieldToFocus = new Subject<RangeField | null>();
  protected readonly firstTimeFocus = this.createFocusControl('firstTime');
  protected readonly lastDateFocus = this.createFocusControl('lastDate');
  protected readonly lastTimeFocus = this.createFocusControl('lastTime');

  constructor() {
    effect(() => {
      const isFullDay = this.isFullDay();
      // The effect depends only on the input, so a toggle by the user lasts until the input
      // changes. Setting the input to false also deselects the preset.
      untracked(() => this.draft.update((draft) => switchFullDay(draft, isFullDay)));
    });
    // Index 0 is the input's initial value, which selects a preset only in full-day mode. The
    // index must be counted before `filterTruthy`. Otherwise, a first id that arrives after an
    // initial null would get index 0 and could be ignored.
    toObservable(this.activePeriodId)
      .pipe(
        filter((_, index) => index > 0 || this.isFullDay()),
        filterTruthy(),
        takeUntilDestroyed(),
      )
      .subscribe((id) => this.setPeriod(id));
  }

  /**
   * Null and undefined keep the current dates; an empty list clears them. The form value holds
   * only dates, so the "limited to now" flag is derived from the end's seconds: 18:00:59 sets it,
   * 18:00:00 doesn't. Full-day mode and the preset stay as they are.
   */
  writeValue(value: unknown): void {
    const keepsDates = value == null;
    if (keepsDates) return;
    const dates: DateList = Array.isArray(value) ? value : [];
    this.draft.update((draft) => ({
      ...draft,
      dates,
      isEndLimitedToNow: wasEndLimitedToNow(dates),
    }));
  }

  registerOnChange(onChange: (dates: DateList) => void): void {
    this.onChange = onChange;
  }

  registerOnTouched(onTouched: (dates: DateList) => void): void {
    this.onTouched = onTouched;
  }

  /**
   * Replaces the whole draft with the preset's dates. An unknown id keeps the dates and only turns
   * them into a custom range.
   */
  protected async setPeriod(id: DatePeriodPresetId): Promise<void> {
    const preset = datePeriodPresets.get(id);
    if (!preset) {
      this.keepDatesAsCustomRange();
      return;
    }
    // The draft changes only after this wait, and the time zone is read after it, so callers can't
    // rely on the new dates when the call returns.
    const accountCreated = await firstValueFrom(this.configQuery.selectCreatedDate());
    const dates = preset.date(accountCreated, this.chosenTimezoneId());
    this.draft.set({ dates, isFullDay: true, isEndLimitedToNow: false, periodId: preset.id });
    this.moveToDate.next(dates[1]);
  }

  /**
   * Switching off keeps the whole-day times as a starting point for editing, but deselects the
   * preset.
   */
  protected setFullDay(isFullDay: boolean): void {
    this.analyticsService.sendFullDayToggleEvent(isFullDay);
    this.draft.update((draft) => switchFullDay(draft, isFullDay));
  }

  /**
   * Picking one day with equal times, such as noon twice, gives 00:00 to 23:59:59.999 and turns on
   * full-day mode.
   */
  protected selectDays(dates: DateList): void {
    this.draft.update((draft) => selectDays(draft, dates));
  }

  protected changeDateValue(date: DateText | null, field: 'firstDate' | 'lastDate'): void {
    // Null clears one side and keeps the other. If the start moves to March 9 while the end is
    // March 5, `editDates` moves the end to March 9 as well.
    const [start = null, end = null] = this.dates();
    this.changeValues(field === 'firstDate' ? [date, end] : [start, date]);
    this.updateCalendars();
  }

  private changeValues(dates: DateList): void {
    this.draft.update((draft) => editDates(draft, dates));
  }

  private keepDatesAsCustomRange(): void {
    // Passing the dates through `editDates` deselects the preset, ends the full-day mode that came
    // with it, and stores the dates with the chosen zone's offset.
    this.changeValues(this.dates());
  }

  /** Applies a typed start or end time. If the date for this time is missing, it becomes today. */
  protected changeTimeValue(time: string, field: 'firstTime' | 'lastTime'): void {
    const [start = null, end = null] = this.dates();
    const now = DateTime.now().setZone(this.chosenTimezoneId()).toISO() ?? '';
    if (field === 'firstTime') {
      const newStart = combineDateAndTime(start ?? now, time);
      this.changeValues([newStart, end]);
    } else {
      // If the limit is 18:00 and the user types 18:00, the end becomes 18:00:59 and is marked as
      // limited to now. Typing 17:30 is taken literally and clears the mark.
      const maxTime = this.maxEndTime();
      this.draft.update((draft) => editEndTime(draft, [start, end ?? now], time, maxTime));
    }
    this.updateCalendars();
  }

  /**
   * Updates the calendars without waiting for the next render. Otherwise, a quick click on a day
   * would undo what the user has just typed.
   */
  private updateCalendars(): void {
    this.calendars().writeValue(this.dates());
  }

  /**
   * Focuses the next field after a field is complete. Does nothing if the user has already focused
   * another field.
   */
  protected updateInputState(completedField: RangeField): void {
    const hasUserChosenNextField = this.document.activeElement?.matches('input, button');
    if (hasUserChosenNextField) return;
    // Full-day mode skips the start time. After the end time, null makes each focus control emit
    // false.
    const fieldAfter = {
      firstDate: this.draft().isFullDay ? 'lastDate' : 'firstTime',
      firstTime: 'lastDate',
      lastDate: 'lastTime',
      lastTime: null,
    } as const;
    this.fieldToFocus.next(fieldAfter[completedField]);
  }

  /** Changes the time zone. A custom range keeps its local times, but a preset is recalculated. */
  protected timezoneHandle(id: string): void {
    // Must come first, because `setPeriod` and `dates` read the chosen zone.
    this.wantedTimezoneId.set(id);
    const { periodId: selectedPresetId } = this.draft();
    if (selectedPresetId) {
      void this.setPeriod(selectedPresetId);
      return;
    }
    // An end that was limited to the current time is no longer correct in the new time zone.
    this.draft.update(replaceNowWithEndOfDay);
    // `dates` is now in the new zone, so this stores the same local times with the new offset.
    this.keepDatesAsCustomRange();
  }

  protected onCancel(): void {
    // The draft isn't reset here: it keeps the unapplied dates until something else replaces them.
    this.analyticsService.sendCancelEvent();
    this.undoChanges.emit();
  }

  protected onApply(): void {
    // A lone date becomes a whole day here, before the move to the chosen zone. The draft signal
    // itself stays incomplete.
    const draft = completeDraft(this.draft());
    const timezoneId = this.chosenTimezoneId();
    const dates = moveToZone(draft.dates, timezoneId);
    const selection: DateRangeSelection = {
      dates,
      fullDay: draft.isFullDay,
      timezoneId,
      periodId: draft.periodId,
    };
    // The form control is updated before `apply` emits, so a listener that reads the form finds
    // the new dates.
    this.onChange(dates);
    this.onTouched(dates);
    this.analyticsService.sendApplyEvent(selection);
    this.apply.emit(selection);
  }

  private createFocusControl(field: RangeField): Observable<boolean> {
    // Emits on each focus move, even if the value repeats, so the same field can be focused twice
    // in a row.
    return this.fieldToFocus.pipe(map((fieldToFocus) => fieldToFocus === field));
  }
}
