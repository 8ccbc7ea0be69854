/*
 * Edits the ordered ids of the visible report columns in a popup and emits them on apply or reset.
 * A working copy starts from the applied ids, and toggling, removing and dragging replace it with
 * new arrays. The grouped list to pick from comes from the profile and the search text, while the
 * fixed and movable lists come from the working copy. Applied ids change only when the parent
 * passes new ones in.
 */
import { CdkDrag, CdkDragHandle, CdkDropList } from '@angular/cdk/drag-drop';
import { Component, computed, inject, input, linkedSignal, output, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { MatRadioButton, MatRadioGroup } from '@angular/material/radio';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { WINDOW_CONFIG } from '@core/platform/window';
import { arraysEqual } from '@core/utils/array-utils.model';
import { hasAnyValue } from '@core/utils/object-utils.model';
import { isDefined } from '@core/utils/value-utils.model';
import type { BreakdownPair, ReportMode } from '@data/reports/report.model';
import {
  getDefaultColumnIds,
  isModeCompatibleWithColumn,
  type ReportColumn,
  type ReportProfile,
} from '@data/reports/report-profile.model';
import { CountBadgeComponent } from '@ui-kit/badges/count-badge.component';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { DropdownFilterComponent } from '@ui-kit/filters/dropdown-filter.component';
import { PlainFilterItemComponent } from '@ui-kit/filters/plain-filter-item.component';
import {
  IconCloseComponent,
  IconColumnsComponent,
  IconReorderComponent,
} from '@ui-kit/icons/icons.component';
import { shouldShowOnboarding } from '@ui-kit/onboarding/feature-hints.model';
import { OnboardingComponent } from '@ui-kit/onboarding/onboarding.component';
import { SearchInputComponent } from '@ui-kit/search/search-input.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import type { TooltipContent } from '@ui-kit/tooltip/tooltip.model';
import {
  type ColumnChoices,
  getColumnChoices,
  isColumnAvailable,
  moveColumn,
  searchColumns,
  takeColumns,
  toggleColumn,
} from './columns-filter.model';

/**
 * Size of the first rendering pass, not a limit on how many columns can be chosen.
 */
const COLUMNS_IN_VIEW = 12;

/** Lets the user choose the columns of a report and their order. */
@Component({
  selector: 'app-columns-filter',
  imports: [
    CdkDrag,
    CdkDragHandle,
    CdkDropList,
    CountBadgeComponent,
    DropdownFilterComponent,
    FormsModule,
    IconCloseComponent,
    IconColumnsComponent,
    IconLabelDirective,
    IconReorderComponent,
    MatRadioButton,
    MatRadioGroup,
    OnboardingComponent,
    PlainFilterItemComponent,
    SearchInputComponent,
    TooltipDirective,
  ],
  templateUrl: './columns-filter.component.html',
  styleUrl: './columns-filter.component.scss',
})
export class ColumnsFilterComponent {
  readonly profile = input.required<ReportProfile>();
  /** The ids of the visible columns, in display order. */
  readonly selectedColumns = input.required<readonly string[]>();
  readonly selectedBreakdowns = input<BreakdownPair>({});
  readonly mode = input<ReportMode>('table');
  readonly changed = output<string[]>();

  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly config = inject(WINDOW_CONFIG);
  private readonly limits = inject(ConfigStateQuery).selectSignal(
    ({ subscriptionLimits }) => subscriptionLimits,
  );

  protected readonly isOpen = signal(false);
  protected readonly searchText = signal('');
  private readonly columns = computed(() => this.profile().reportStructure.columns);
  private readonly groups = computed(() => getColumnChoices(this.profile().reportStructure));
  /**
   * The popup first renders only the columns that fit into it, so that it opens without a delay.
   */
  private readonly renderedColumnCount = signal(COLUMNS_IN_VIEW);
  /**
   * The search runs before the cut, so a match is found even if it is far behind the first twelve
   * columns of the full list.
   */
  protected readonly foundGroups = computed(() =>
    takeColumns(searchColumns(this.groups(), this.searchText()), this.renderedColumnCount()),
  );
  protected readonly hasNewColumn = computed(() =>
    this.columns().some((column) => this.isNew(column)),
  );

  /**
   * Compares the contents, so that a new array with the same ids doesn't reset the linked working
   * copy and lose edits.
   */
  private readonly appliedIds = computed(() => this.selectedColumns(), { equal: arraysEqual });
  /** The selection in the popup before the user applies it. */
  protected readonly editedIds = linkedSignal<readonly string[]>(() => this.appliedIds());
  protected readonly isUnchanged = computed(() => arraysEqual(this.editedIds(), this.appliedIds()));
  /**
   * Looks at the applied ids, so edits in the popup don't count until they are applied.
   */
  protected readonly isDefault = computed(() =>
    arraysEqual(this.appliedIds(), getDefaultColumnIds(this.profile())),
  );
  private readonly listedColumns = computed(() => {
    const columnsById = new Map(
      this.groups().flatMap((group) => group.columns.map((column) => [column.id, column])),
    );
    // Follows the order of the edited ids, not that of the groups. An id without a listed column
    // is skipped here, but it stays in the working copy and is emitted on apply.
    return this.editedIds()
      .map((id) => columnsById.get(id))
      .filter(isDefined);
  });
  /**
   * These columns are locked by the profile itself. That is narrower than isDisabled, which also
   * depends on the breakdowns and the mode.
   */
  protected readonly fixedColumns = computed(() =>
    this.listedColumns().filter(({ disabled }) => disabled),
  );
  /**
   * The indexes that move() receives count the entries of this list, so the draggable items must
   * be the same columns in the same order.
   */
  protected readonly movableColumns = computed(() =>
    this.listedColumns().filter(({ disabled }) => !disabled),
  );

  /**
   * Only opening resets the popup. Edits remain in the working copy after closing, until the next
   * opening replaces them.
   */
  protected changeOpen(isOpen: boolean): void {
    this.isOpen.set(isOpen);
    if (isOpen) this.resetPopup();
  }

  private resetPopup(): void {
    this.editedIds.set(this.appliedIds());
    this.renderedColumnCount.set(COLUMNS_IN_VIEW);
    // Infinity takes every column. The timeout defers this to a later task, so that the short list
    // can be rendered first; each opening starts with the short list again.
    const renderAllColumns = () => this.renderedColumnCount.set(Infinity);
    setTimeout(renderAllColumns);
  }

  /**
   * A selected column that doesn't fit the mode appears unselected, but its id is kept, so it is
   * selected again when the mode fits.
   */
  protected isSelected({ id }: ReportColumn): boolean {
    return this.fitsMode(id) && this.editedIds().includes(id);
  }

  protected isDisabled(column: ReportColumn): boolean {
    return !!column.disabled || !this.isAvailable(column) || !this.fitsMode(column.id);
  }

  /**
   * The group must be the one that contains the column, because in a single-choice group the new
   * id replaces the ids of that group.
   */
  protected toggle(id: string, group: ColumnChoices): void {
    this.editedIds.update((selected) => toggleColumn(selected, id, group));
  }

  /**
   * Ignores the group rules, so unlike toggle() it can leave a single-choice group without a
   * selected column.
   */
  protected remove(id: string): void {
    this.editedIds.update((selected) => selected.filter((other) => other !== id));
  }

  /**
   * Passes the movable ids as they were before the drop, since the indexes of the event refer to
   * them. The model puts the result back around the locked columns.
   */
  protected move(event: { previousIndex: number; currentIndex: number }): void {
    const movableIds = this.movableColumns().map(({ id }) => id);
    this.editedIds.update((selectedIds) => moveColumn(selectedIds, movableIds, event));
  }

  protected isNew({ onboardingFeatureId }: ReportColumn): boolean {
    return shouldShowOnboarding(this.limits(), this.config, onboardingFeatureId);
  }

  /**
   * Option values are enough for an explanation, even if the column has no description.
   */
  protected isExplained({ description, tooltipStyle }: ReportColumn): boolean {
    return !!description || hasAnyValue(tooltipStyle?.options);
  }

  protected getTooltip(column: ReportColumn): TooltipContent {
    const { name, description, tooltipStyle } = column;
    // An unavailable column explains how to enable it instead of what it measures.
    if (!this.isAvailable(column)) {
      return 'To enable this metric, select at least one <i>Time breakdown</i> in the Breakdown settings';
    }
    // An empty description also falls back to the note, which ?? would not do.
    return { title: name, body: description || tooltipStyle?.note, options: tooltipStyle?.options };
  }

  protected apply(): void {
    const value = this.editedIds().join(', ');
    this.analyticsService.sendEvent('Columns_Apply', this.analyticsScreen.value, { value });
    // Emits a copy, because the working copy is readonly and the output promises a mutable array.
    this.changed.emit([...this.editedIds()]);
  }

  /**
   * Emits the defaults directly and ignores pending edits. The working copy follows once different
   * applied ids come in.
   */
  protected reset(): void {
    this.analyticsService.sendEvent('Columns_Reset', this.analyticsScreen.value);
    this.changed.emit(getDefaultColumnIds(this.profile()));
  }

  /**
   * Uses the breakdowns that are applied to the report, as given by the parent.
   */
  private isAvailable(column: ReportColumn): boolean {
    return isColumnAvailable(column, this.selectedBreakdowns(), this.columns());
  }

  private fitsMode(id: string): boolean {
    return isModeCompatibleWithColumn(id, this.profile(), this.mode());
  }
}
