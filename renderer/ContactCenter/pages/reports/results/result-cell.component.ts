/*
 * Turns one row and one column of a report into the values that a table cell needs. The inputs
 * come from the table, and computed signals derive the value, its trend, its alignment and the
 * reason for a missing value from them, so they follow when the row or column changes. Cells of
 * logs read their typed values through `readLogCell`, while the other readers accept the raw value
 * of a column. The cell holds no state of its own: to open or close a group, it only emits
 * `showGroup` and waits for new inputs.
 */
import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { WINDOW_CONFIG } from '@core/platform/window';
import { isDefined } from '@core/utils/value-utils.model';
import { UserDatePipe } from '@data/people/user-date.pipe';
import type { LogCellValues } from '@data/reports/log-cells.model';
import { isLogReportProfileId } from '@data/reports/report.model';
import type { ReportColumn } from '@data/reports/report-profile.model';
import type { ReportSearch, ReportSearchType } from '@data/reports/report-search.model';
import type { UsersGroup } from '@data/users-groups/users-group.model';
import { IconChevronDownComponent, IconChevronRightComponent } from '@ui-kit/icons/icons.component';
import { InlineLoaderSComponent } from '@ui-kit/loaders/inline-loader.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { AttachmentsComponent } from './cells/attachments.component';
import { cellFamilies } from './cell-families.model';
import { BusinessNumberComponent } from './cells/business-number.component';
import { CallResultComponent } from './cells/call-result.component';
import { CampaignCellComponent } from './cells/campaign-cell.component';
import { ContactCellComponent } from './cells/contact-cell.component';
import { DateTimeCellComponent } from './cells/date-time-cell.component';
import { DispositionCellComponent } from './cells/disposition-cell.component';
import { DurationComponent } from './cells/duration.component';
import { EmployeeSessionCellComponent } from './cells/employee-session-cell.component';
import { EmployeeComponent } from './cells/employee.component';
import { EmptyMarkComponent } from './cells/empty-mark.component';
import { MessageComponent } from './cells/message.component';
import { NoteComponent } from './cells/note.component';
import { NumberCellComponent } from './cells/number-cell.component';
import { ParticipantsComponent } from './cells/participants/participants.component';
import { QuarterPipe, WeekDayPipe, WeekPeriodPipe } from './cells/period.pipes';
import { CallRecordCellComponent } from './cells/record-cell.component';
import { StringComponent } from './cells/string.component';
import { TraceIdComponent } from './cells/trace-id.component';
import { WorkgroupComponent } from './cells/workgroup.component';
import { getColumnAlignment } from './column-layout.model';
import {
  explainMissingValue,
  readCampaign,
  readDispositionId,
  readLogCell,
  readMainNumber,
  readSession,
  readTexts,
  readTraceId,
  readTrend,
  readValue,
  readWorkgroup,
  type ReportItem,
} from './result-value.model';

/** A cell in the results table. The column type decides which component shows the value. */
@Component({
  selector: 'app-result-cell',
  imports: [
    AttachmentsComponent,
    BusinessNumberComponent,
    CallRecordCellComponent,
    CallResultComponent,
    CampaignCellComponent,
    ContactCellComponent,
    DateTimeCellComponent,
    DispositionCellComponent,
    DurationComponent,
    EmployeeComponent,
    EmployeeSessionCellComponent,
    EmptyMarkComponent,
    IconChevronDownComponent,
    IconChevronRightComponent,
    InlineLoaderSComponent,
    MessageComponent,
    NoteComponent,
    NumberCellComponent,
    ParticipantsComponent,
    QuarterPipe,
    StringComponent,
    TooltipDirective,
    TraceIdComponent,
    UserDatePipe,
    WeekDayPipe,
    WeekPeriodPipe,
    WorkgroupComponent,
  ],
  templateUrl: './result-cell.component.html',
  styleUrl: './result-cell.component.scss',
  host: {
    '[class.end]': `alignment() === 'end'`,
    '[class.first-level]': 'isFirstLevelBreakdown()',
  },
})
export class ResultsCellComponent {
  readonly reportId = input.required<string>();
  readonly item = input.required<ReportItem>();
  readonly column = input.required<ReportColumn>();
  /**
   * The column that contains the cell, set only in detail rows. In the first cell of a detail row,
   * this is the primary breakdown, while `column` is the secondary breakdown.
   */
  readonly primaryBreakdownColumn = input<ReportColumn | null>();
  /** Set only in rows that can be expanded. There is a detail row for each value of this column. */
  readonly secondaryBreakdownColumn = input<ReportColumn | null>();
  /** Undefined until the workgroups have been loaded. */
  readonly availableWorkgroups = input<readonly UsersGroup[]>();
  readonly search = input<ReportSearch | null>();
  readonly wide = input(false, { transform: booleanAttribute });
  readonly primary = input(false, { transform: booleanAttribute });
  readonly groupingEnabled = input(false, { transform: booleanAttribute });
  /**
   * Describes the whole table and not this row. `missingReason` chooses between this input and the
   * one for the secondary breakdown.
   */
  readonly isTimePrimaryBreakdown = input(false, { transform: booleanAttribute });
  readonly isTimeSecondaryBreakdown = input(false, { transform: booleanAttribute });
  readonly isChildRow = input(false, { transform: booleanAttribute });
  readonly hasChildRows = input(false, { transform: booleanAttribute });
  /**
   * The state of the row's group, which the parent owns. The cell never changes it.
   */
  readonly groupShown = input(false, { transform: booleanAttribute });
  /**
   * While this is true, `onShowGroup` ignores clicks.
   */
  readonly showGroupLoader = input(false, { transform: booleanAttribute });
  /** Emits true to open the row's group, and false to close it. */
  readonly showGroup = output<boolean>();

  private readonly config = inject(WINDOW_CONFIG);

  protected readonly family = computed(() => cellFamilies[this.column().type]);
  protected readonly alignment = computed(() => getColumnAlignment(this.column().type));
  /**
   * With two breakdowns, this is true in the primary cell of a total row. Detail rows are
   * excluded, because they are the second level.
   */
  protected readonly isFirstLevelBreakdown = computed(
    () => this.primary() && this.groupingEnabled() && !this.isChildRow(),
  );
  /**
   * An array with one entry is unwrapped, so `[5]` is read as 5, and an empty array gives
   * undefined. Arrays with two or more entries stay arrays, which the readers for pairs rely on.
   */
  protected readonly value = computed(() => readValue(this.item(), this.column()));
  protected readonly hasValue = computed(() => isDefined(this.value()));
  /**
   * Doesn't look at the value, so there can be a reason even if the cell has a value; `hasValue`
   * tells the two cases apart. With employees as the primary and weeks as the secondary breakdown,
   * a total row isn't a time row but its detail rows are, so only the total row gets the
   * explanation for time metrics.
   */
  protected readonly missingReason = computed(() =>
    explainMissingValue(this.item(), this.column(), {
      isTimeRow: this.isChildRow()
        ? this.isTimeSecondaryBreakdown()
        : this.isTimePrimaryBreakdown(),
      trackingStart: this.config.outboundCampaignsLaunchDate,
    }),
  );
  /**
   * Null unless the value is still an array after unwrapping. For example, `[-5, -25]` gives 25
   * percent with a downward trend, while `[5]` has become 5 and has no trend.
   */
  protected readonly trend = computed(() => readTrend(this.value(), this.column()));

  protected readonly isLog = computed(() => isLogReportProfileId(this.item().profileId));
  /**
   * The text must match exactly. A report without a direction counts as not internal.
   */
  protected readonly isInternal = computed(() => this.item().report['direction'] === 'Internal');
  /**
   * The id of the employee whose session is shown. In detail rows, the id is in the primary
   * breakdown's column.
   */
  protected readonly employeeSessionId = computed(() => {
    // Without a primary breakdown column, the cell's own value contains the id. In both cases the
    // first entry is used, so `['17', 'Ada']` gives '17', and a missing value gives an empty
    // string.
    const column = this.primaryBreakdownColumn();
    return readTexts(column ? readValue(this.item(), column) : this.value()).main;
  });

  /**
   * A template can only use members of its class, so the imported functions are repeated here as
   * fields.
   */
  protected readonly readSession = readSession;
  protected readonly readMainNumber = readMainNumber;
  protected readonly readTexts = readTexts;
  protected readonly readCampaign = readCampaign;
  protected readonly readDispositionId = readDispositionId;
  protected readonly readTraceId = readTraceId;
  protected readonly readWorkgroup = readWorkgroup;

  /**
   * Reads the entry directly from the report and not from `value`, so an array with one entry
   * stays an array. `type` must be the type of the current column, because the result is cast
   * without a check. Throws if `isLog` is false.
   */
  protected readLogCell<Type extends keyof LogCellValues>(type: Type): LogCellValues[Type] {
    return readLogCell(this.item(), this.column(), type);
  }

  /** Returns the text to highlight, or an empty string if the search is for another column. */
  protected getSearchText(type: ReportSearchType): string {
    // Without a search there is no type to match, so the result is an empty string. The same goes
    // for a matching search that has no input.
    const search = this.search();
    return search?.type === type ? (search.input ?? '') : '';
  }

  /**
   * Asks for the opposite of the current state. During loading, `groupShown` still has the old
   * value, so a second click would only repeat the same request.
   */
  protected onShowGroup(): void {
    if (!this.showGroupLoader()) this.showGroup.emit(!this.groupShown());
  }
}
