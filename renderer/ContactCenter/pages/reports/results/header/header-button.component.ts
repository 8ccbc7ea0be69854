/*
 * Lets the user sort a report by one column and shows the column's label and tooltip. The applied
 * sorting comes from the parent through `sorting`, and changes go back through `updated`.
 * `simpleApply` emits at once, while the menu's choices are first collected in `draft`, a separate
 * copy that the parent doesn't see. `cancel` returns the draft to the applied sorting.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  Component,
  computed,
  input,
  linkedSignal,
  output,
  signal,
} from '@angular/core';
import { MatMenu, MatMenuContent, MatMenuItem, MatMenuTrigger } from '@angular/material/menu';
import { deepEqual, hasAnyValue } from '@core/utils/object-utils.model';
import type { ReportTooltipStyle } from '@data/reports/report-profile.model';
import type { ReportColumnType } from '@data/reports/report.model';
import type {
  ReportColumnOrdering,
  ReportColumnSorting,
  SortOrder,
} from '@data/reports/report-sorting.model';
import { IconCheckComponent } from '@ui-kit/icons/icons.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { getColumnAlignment } from '../column-layout.model';
import { IconTriangleComponent } from '../icons/results-icons.component';
import { getNextSorting } from './header-sorting.model';

type Choice = Pick<ReportColumnOrdering, 'id' | 'name'>;
const orders: readonly (Choice & { id: SortOrder })[] = [
  { id: 'asc', name: 'Ascending' },
  { id: 'desc', name: 'Descending' },
];
/**
 * Abbreviations by full column name, for columns that have no short name of their own.
 */
const shortNames: Partial<Record<string, string>> = { 'Do not disturb': 'DND' };

/**
 * A column header. Clicking it sorts by the column, or opens a menu if there are several ways to
 * sort the column.
 */
@Component({
  selector: 'app-report-header-button',
  imports: [
    IconCheckComponent,
    IconTriangleComponent,
    MatMenu,
    MatMenuContent,
    MatMenuItem,
    MatMenuTrigger,
    NgTemplateOutlet,
    TooltipDirective,
  ],
  templateUrl: './header-button.component.html',
  styleUrl: './header-button.component.scss',
  host: {
    '[class.end]': `alignment() === 'end'`,
    '[class.indented]': 'firstCell() && groupingEnabled()',
  },
})
export class HeaderButtonComponent {
  readonly id = input.required<string>();
  readonly columnType = input.required<ReportColumnType>();
  readonly name = input('');
  readonly shortName = input<string>();
  /** The tooltip text, as HTML. */
  readonly description = input<string>();
  readonly tooltipStyle = input<ReportTooltipStyle>();
  readonly orderingList = input<readonly ReportColumnOrdering[]>([]);
  /** Null if the rows aren't sorted by this column. */
  readonly sorting = input<ReportColumnSorting | null>(null);
  readonly firstCell = input(false, { transform: booleanAttribute });
  readonly groupingEnabled = input(false, { transform: booleanAttribute });
  /** Emits null to stop sorting by this column. */
  readonly updated = output<ReportColumnSorting | null>();

  /**
   * `key` is the property of the sorting that a section sets, and the ids of its choices are the
   * possible values.
   */
  protected readonly sections = computed(
    (): { key: keyof ReportColumnSorting; title: string; choices: readonly Choice[] }[] => [
      { key: 'id', title: 'Sort by', choices: this.orderingList() },
      { key: 'order', title: 'Order', choices: orders },
    ],
  );
  protected readonly isMenuOpened = signal(false);
  /**
   * Compares by content, because a new but equal object from the parent would otherwise reset the
   * user's draft.
   */
  private readonly currentSorting = computed(() => this.sorting(), { equal: deepEqual });
  /** The sorting that the user has selected but not applied. Closing the menu keeps it. */
  protected readonly draft = linkedSignal<ReportColumnSorting | null, ReportColumnSorting | null>({
    source: this.currentSorting,
    // When the rows are sorted by another column, `sorting` becomes null and the last draft stays.
    // A column last sorted in descending order therefore still has 'desc' selected. The draft is
    // null only if there has been no sorting yet.
    computation: (sorting, previous) => sorting ?? previous?.value ?? null,
  });
  protected readonly isUnchanged = computed(() => deepEqual(this.draft(), this.currentSorting()));

  protected readonly alignment = computed(() => getColumnAlignment(this.columnType()));
  /**
   * `||` also skips an empty short name. 'Do not disturb' becomes 'DND', but the tooltip's title
   * keeps the full name.
   */
  protected readonly label = computed(
    () => this.shortName() || shortNames[this.name()] || this.name(),
  );
  protected readonly tooltip = computed(() => {
    const { note, options } = this.tooltipStyle() ?? {};
    const content = { title: this.name(), body: this.description(), note };
    // The `options` key is left out completely if no option has a value.
    return hasAnyValue(options) ? { ...content, options } : content;
  });
  /** The colour of the label's underline. Undefined if the tooltip has no explanation. */
  protected readonly lineColor = computed(() => {
    const { color: colorPair, note, options } = this.tooltipStyle() ?? {};
    const hasExplanation = hasAnyValue({ description: this.description(), note, options });
    if (!hasExplanation) return undefined;
    // Only the first colour of the pair is used: `a--b` gives `var(--color-a)`. Without a pair,
    // the default colour applies.
    const [color] = colorPair?.split('--') ?? [];
    return `var(--color-${color || 'primary-220-20'})`;
  });

  protected simpleApply(): void {
    // Uses just the first ordering, and does nothing if the list is empty. The next sorting is
    // based on the applied one, not on the draft.
    const [ordering] = this.orderingList();
    if (ordering) this.updated.emit(getNextSorting(ordering, this.sorting()));
  }

  protected updateDraft(key: keyof ReportColumnSorting, value: string, event: Event): void {
    event.stopPropagation(); // Keeps the menu open
    // Creates a new object, because the signal wouldn't notify its readers if the old one were
    // changed in place. A null draft stays null, as there is no sorting to change.
    this.draft.update((draft) => draft && { ...draft, [key]: value });
  }

  protected cancel(): void {
    const sorting = this.currentSorting();
    // If the rows aren't sorted by this column, the draft is kept, in line with how `draft` treats
    // a null sorting.
    if (sorting) this.draft.set(sorting);
  }
}
