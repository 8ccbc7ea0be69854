import { NgTemplateOutlet, SlicePipe } from '@angular/common';
import {
  booleanAttribute,
  Component,
  computed,
  inject,
  input,
  linkedSignal,
  output,
  signal,
} from '@angular/core';
import { FormsModule } from '@angular/forms';
import { MatCheckbox } from '@angular/material/checkbox';
import { MatSlideToggle } from '@angular/material/slide-toggle';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { PhonePipe } from '@core/utils/pipes/phone.pipe';
import { CountBadgeComponent } from '@ui-kit/badges/count-badge.component';
import { NotFoundResultComponent } from '@ui-kit/empty-results/not-found-result.component';
import { EmptyResultsComponent } from '@ui-kit/empty-results/empty-results.component';
import {
  NoopCheckboxComponent,
  type NoopCheckboxChange,
} from '@ui-kit/lists/noop-checkbox.component';
import { RowWindowDirective } from '@ui-kit/scroll/row-window.directive';
import { ScrollbarComponent } from '@ui-kit/scroll/scrollbar.component';
import { VScrollDirective } from '@ui-kit/scroll/scroll-edges.directive';
import { SearchHighlightDirective } from '@ui-kit/search/search-highlight.directive';
import { SearchInputComponent } from '@ui-kit/search/search-input.component';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import {
  type AccessColumn,
  type BusinessNumberAccessOption,
  filterOptions,
  isEverythingTicked,
  isFullyChosen,
  summarizeColumn,
  tickColumn,
} from './number-access.model';

/**
 * "no-access": the manager can't change access to any of the numbers. "no-phones": the selected
 * members have no numbers.
 */
export type AccessEditorState = 'default' | 'loading' | 'no-access' | 'no-phones';
export type AccessEditorViewType = 'dropdown' | 'form';

const ROW_HEIGHT = 56;
const columns = [
  {
    name: 'outgoing_calls',
    title: 'Outgoing calls',
    tooltip: 'Access to outgoing calls for the following business numbers',
    event: 'Calls',
    headTest: 'assign-bn-outgoing-calls',
    rowTest: 'assign-bn-phone-calls-',
  },
  {
    name: 'messages',
    title: 'Messages',
    tooltip: 'Access to Messages for the following numbers',
    event: 'Messages',
    headTest: 'assign-bn-messages',
    rowTest: 'assign-bn-phone-messages-',
  },
] as const;

/** A table where managers choose which business numbers members may use for calls and messages. */
@Component({
  selector: 'app-access-editor',
  imports: [
    CountBadgeComponent,
    CutTextDirective,
    EmptyResultsComponent,
    FormsModule,
    MatCheckbox,
    MatSlideToggle,
    NgTemplateOutlet,
    NoopCheckboxComponent,
    NotFoundResultComponent,
    PhonePipe,
    RowWindowDirective,
    ScrollbarComponent,
    SearchHighlightDirective,
    SearchInputComponent,
    SlicePipe,
    TooltipDirective,
    VScrollDirective,
  ],
  templateUrl: './access-editor.component.html',
  styleUrl: './access-editor.component.scss',
  host: { '[class]': 'viewType()' },
})
export class AccessEditorComponent {
  readonly options = input<readonly BusinessNumberAccessOption[] | null>([]);
  readonly viewType = input<AccessEditorViewType>('dropdown');
  readonly state = input<AccessEditorState>('default');
  /** Shows the switch "Automatically select new numbers". */
  readonly showSelectAllToggle = input(false, { transform: booleanAttribute });
  readonly showViewEditableToggle = input(false, { transform: booleanAttribute });
  readonly selectAllInitial = input(false, { transform: booleanAttribute });
  readonly blockSelectAll = input(false, { transform: booleanAttribute });
  /** Makes the table read-only. */
  readonly locked = input(false, { transform: booleanAttribute });
  /** Emits `options` after each change. The editor writes the user's choices into `options`. */
  readonly selection = output<readonly BusinessNumberAccessOption[]>();
  /** Emits whether members get access to numbers that are added to the account later. */
  readonly selectAll = output<boolean>();
  /** Emits true when the user clicks "Apply", and false when the user clicks "Cancel". */
  readonly apply = output<boolean>();

  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);

  protected readonly columns = columns;
  protected readonly search = signal('');
  protected readonly onlyEditable = signal(false);
  protected readonly isSelectingNewNumbers = linkedSignal(() => this.selectAllInitial());
  protected readonly isPristine = signal(true);
  /**
   * Whether clearing a checkbox has switched off `isSelectingNewNumbers`. Ticking all checkboxes
   * then switches it back on.
   */
  private wasToggleSwitchedOffByCheckbox = false;
  /** Incremented with every choice, because signals don't notice changes inside the options. */
  private readonly optionsVersion = signal(0);

  private readonly allOptions = computed(() => this.options() ?? []);
  protected readonly visible = computed(() =>
    filterOptions(this.allOptions(), { search: this.search(), onlyEditable: this.onlyEditable() }),
  );
  protected readonly rowHeights = computed(() => this.visible().map(() => ROW_HEIGHT));
  protected readonly isShown = computed(() => this.state() === 'default');
  protected readonly visibleCount = computed(() => (this.isShown() ? this.visible().length : 0));
  protected readonly totalCount = computed(() =>
    this.isShown() && this.visible().length < this.allOptions().length
      ? this.allOptions().length
      : null,
  );
  protected readonly summaries = computed(() => {
    this.optionsVersion();
    return {
      outgoing_calls: summarizeColumn(this.allOptions(), 'outgoing_calls'),
      messages: summarizeColumn(this.allOptions(), 'messages'),
    };
  });
  protected readonly maySelectNewNumbers = computed(() => {
    this.optionsVersion();
    return !this.blockSelectAll() && !this.locked() && isFullyChosen(this.allOptions());
  });
  /**
   * The list height in a dropdown. It depends on all options, so that searching doesn't change it.
   */
  protected readonly listHeight = computed(() =>
    Math.min(Math.max(this.allOptions().length * ROW_HEIGHT, 168), 280),
  );

  protected tick(
    option: BusinessNumberAccessOption,
    column: AccessColumn,
    isTicked: boolean,
  ): void {
    option[column] = isTicked;
    this.emitSelection();
  }

  protected toggleColumn(
    column: (typeof columns)[number],
    { source: checkbox }: NoopCheckboxChange,
  ): void {
    if (checkbox.disabled) return;
    const { checked: wasFullyTicked, indeterminate: wasPartlyTicked } = checkbox;
    const shouldTick = !wasFullyTicked && !wasPartlyTicked;
    tickColumn(this.allOptions(), column.name, shouldTick);
    this.emitSelection();
    // Clearing a partly ticked column is reported as "Select" too.
    this.analyticsService.sendEvent(
      `${wasFullyTicked ? 'Deselect' : 'Select'}_All_BN_${column.event}`,
      this.analyticsScreen.value,
    );
  }

  protected switchNewNumbersToggle(isOn: boolean): void {
    this.wasToggleSwitchedOffByCheckbox = false;
    this.isSelectingNewNumbers.set(isOn);
    this.selectAll.emit(isOn);
  }

  /**
   * Clearing a checkbox switches off "Automatically select new numbers", until all checkboxes are
   * ticked again.
   */
  private updateNewNumbersToggle(): void {
    const areAllNumbersTicked = isEverythingTicked(this.allOptions());
    if (this.isSelectingNewNumbers() && !areAllNumbersTicked) {
      this.switchNewNumbersToggle(false);
      this.wasToggleSwitchedOffByCheckbox = true;
    } else if (this.wasToggleSwitchedOffByCheckbox && areAllNumbersTicked) {
      this.switchNewNumbersToggle(true);
    }
  }

  private emitSelection(): void {
    this.optionsVersion.update((version) => version + 1);
    this.isPristine.set(false);
    if (this.showSelectAllToggle()) this.updateNewNumbersToggle();
    this.selection.emit(this.allOptions());
  }
}
