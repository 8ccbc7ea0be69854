/*
 * Edits a pair of breakdowns in a popup and emits it on apply or reset. The applied pair comes in
 * from the parent, and a pending copy takes the edits. The choices, the swap check and the column
 * warning follow the pending pair, while the title and the default state follow the applied one.
 * The title therefore changes only after the parent passes the emitted pair back in. The rules for
 * valid pairs are in the model.
 */
import { Component, computed, inject, input, linkedSignal, output } from '@angular/core';
import { MatRadioButton, MatRadioGroup } from '@angular/material/radio';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import type { BreakdownPair } from '@data/reports/report.model';
import {
  getDefaultBreakdowns,
  isTimeColumn,
  type ReportBreakdowns,
  type ReportProfile,
} from '@data/reports/report-profile.model';
import { TertiaryButtonComponent } from '@ui-kit/buttons/tertiary-button.component';
import { DropdownFilterComponent } from '@ui-kit/filters/dropdown-filter.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import {
  IconBreakdownComponent,
  IconTransactionVerticalComponent,
} from '../icons/report-header-icons.component';
import { hasTimeBreakdown } from '../report-header.model';
import {
  type BreakdownRank,
  canSwap,
  choosePrimary,
  describePair,
  getBreakdownChoices,
  isSamePair,
  NONE_TITLE,
  swap,
} from './breakdown-filter.model';

/** Lets the user choose what the rows of a report are grouped by. */
@Component({
  selector: 'app-breakdown-filter',
  imports: [
    DropdownFilterComponent,
    IconBreakdownComponent,
    IconTransactionVerticalComponent,
    MatRadioButton,
    MatRadioGroup,
    TertiaryButtonComponent,
    TooltipDirective,
  ],
  templateUrl: './breakdown-filter.component.html',
  styleUrl: './breakdown-filter.component.scss',
})
export class BreakdownFilterComponent {
  readonly profile = input.required<ReportProfile>();
  readonly breakdowns = input.required<ReportBreakdowns>();
  readonly selectedBreakdowns = input<BreakdownPair>({});
  /** The ids of the visible table columns. */
  readonly selectedColumns = input.required<readonly string[]>();
  /**
   * With null, no breakdown is blocked for the length of the period.
   */
  readonly selectedPeriodInDays = input<number | null>(null);
  readonly changed = output<BreakdownPair>();

  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly analyticsService = inject(AnalyticsService);

  private readonly groups = computed(() => this.profile().reportStructure.groups);
  private readonly defaultPair = computed(() => getDefaultBreakdowns(this.profile()));
  /**
   * Compares the ids instead of the objects. Otherwise a new but equal pair from the parent would
   * reset the linked pending pair and discard the user's edits.
   */
  private readonly appliedPair = computed(() => this.selectedBreakdowns(), { equal: isSamePair });
  /** The selection in the popup before the user applies it. */
  protected readonly pendingPair = linkedSignal(() => this.appliedPair());
  protected readonly isUnchanged = computed(() =>
    isSamePair(this.pendingPair(), this.appliedPair()),
  );
  protected readonly isDefault = computed(() => isSamePair(this.appliedPair(), this.defaultPair()));
  /**
   * The default pair has no description, so the filter shows its generic label. A pair such as
   * employee and day gives "Employee, Day".
   */
  protected readonly title = computed(
    () => describePair(this.appliedPair(), this.defaultPair(), this.groups()) ?? 'Breakdown',
  );

  /**
   * Both lists are rebuilt when the pending pair changes, because the choice in one list decides
   * what is blocked in the other.
   */
  protected readonly lists = computed(() =>
    (['primary', 'secondary'] as const).map((rank) => ({
      rank,
      title: rank === 'primary' ? 'Primary breakdown' : 'Secondary breakdown',
      groups: getBreakdownChoices(rank, this.pendingPair(), {
        groups: this.groups(),
        breakdowns: this.breakdowns(),
        periodInDays: this.selectedPeriodInDays(),
      }),
    })),
  );
  protected readonly canSwap = computed(() => canSwap(this.pendingPair(), this.breakdowns()));
  /**
   * Whether applying the selection would hide visible columns. Columns that compare periods need a
   * time breakdown.
   */
  protected readonly hidesColumns = computed(() => {
    const shown = this.selectedColumns();
    const { columns } = this.profile().reportStructure;
    // Tests the pending pair, so that the user is warned before applying. A hidden time column
    // alone doesn't count, as it must also be among the shown ids.
    return (
      !hasTimeBreakdown(this.pendingPair(), this.profile()) &&
      columns.some((column) => isTimeColumn(column) && shown.includes(column.id))
    );
  });

  /**
   * Drops edits that were left unapplied when the popup was last open. The linked signal can't do
   * this, since it resets only when the applied pair changes.
   */
  protected changeOpen(isOpen: boolean): void {
    if (isOpen) this.pendingPair.set(this.appliedPair());
  }

  /**
   * A new primary breakdown can remove the secondary one, so it goes through the model. A new
   * secondary breakdown leaves the primary as it is, because the list already disables secondary
   * choices that don't fit.
   */
  protected choose(rank: BreakdownRank, id: string | undefined): void {
    this.pendingPair.update((pair) =>
      rank === 'primary' ? choosePrimary(id, pair, this.breakdowns()) : { ...pair, secondary: id },
    );
  }

  /**
   * Has no check of its own. The exchanged pair is valid only while canSwap is true.
   */
  protected swap(): void {
    this.pendingPair.update(swap);
  }

  protected apply(): void {
    // The names stand in for absent ids in the event only, for example "employee, None". The
    // emitted pair keeps undefined.
    const { primary = NONE_TITLE, secondary = NONE_TITLE } = this.pendingPair();
    this.analyticsService.sendEvent('Breakdown_Apply', this.analyticsScreen.value, {
      value: `${primary}, ${secondary}`,
    });
    this.changed.emit(this.pendingPair());
  }

  /**
   * Takes effect at once, without a separate apply. The pending pair isn't set here, but follows
   * when the parent hands back a different applied pair.
   */
  protected reset(): void {
    this.analyticsService.sendEvent('Breakdown_Reset', this.analyticsScreen.value);
    this.changed.emit(this.defaultPair());
  }
}
