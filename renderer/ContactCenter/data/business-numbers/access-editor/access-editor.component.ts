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
 * "no-access" is for managers who may change no number, "no-phones" for members who have none.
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

/** A table in which a manager gives the right to call and to write from each business number. */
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
  readonly showSelectAllToggle = input(false, { transform: booleanAttribute });
  readonly showViewEditableToggle = input(false, { transform: booleanAttribute });
  readonly selectAllInitial = input(false, { transform: booleanAttribute });
  readonly blockSelectAll = input(false, { transform: booleanAttribute });
  /** Shows the rights without letting anybody change them. */
  readonly locked = input(false, { transform: booleanAttribute });
  /** Emits the options that were given, with the choices changed in them. */
  readonly selection = output<readonly BusinessNumberAccessOption[]>();
  /** Whether numbers that the account gets later are given, too. */
  readonly selectAll = output<boolean>();
  readonly apply = output<boolean>();

  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);

  protected readonly columns = columns;
  protected readonly search = signal('');
  protected readonly onlyEditable = signal(false);
  protected readonly isSelectingAll = linkedSignal(() => this.selectAllInitial());
  protected readonly isPristine = signal(true);
  /** Whether it was a box that has switched `isSelectingAll` off. */
  private isInterrupted = false;
  /** Counts the choices, which the options themselves don't announce. */
  private readonly choices = signal(0);

  private readonly all = computed(() => this.options() ?? []);
  protected readonly visible = computed(() =>
    filterOptions(this.all(), { search: this.search(), onlyEditable: this.onlyEditable() }),
  );
  protected readonly rowHeights = computed(() => this.visible().map(() => ROW_HEIGHT));
  protected readonly isShown = computed(() => this.state() === 'default');
  protected readonly visibleCount = computed(() => (this.isShown() ? this.visible().length : 0));
  protected readonly totalCount = computed(() =>
    this.isShown() && this.visible().length < this.all().length ? this.all().length : null,
  );
  protected readonly summaries = computed(() => {
    this.choices();
    return {
      outgoing_calls: summarizeColumn(this.all(), 'outgoing_calls'),
      messages: summarizeColumn(this.all(), 'messages'),
    };
  });
  protected readonly maySelectAll = computed(() => {
    this.choices();
    return !this.blockSelectAll() && !this.locked() && isFullyChosen(this.all());
  });
  /** Of the list in a menu, which keeps its height during a search. */
  protected readonly listHeight = computed(() =>
    Math.min(Math.max(this.all().length * ROW_HEIGHT, 168), 280),
  );

  protected tick(
    option: BusinessNumberAccessOption,
    column: AccessColumn,
    isTicked: boolean,
  ): void {
    option[column] = isTicked;
    this.announce();
  }

  protected tickAll(
    { name, event }: (typeof columns)[number],
    { source, checked }: NoopCheckboxChange,
  ): void {
    if (source.disabled) return;
    tickColumn(this.all(), name, checked && !source.indeterminate);
    this.announce();
    this.analyticsService.sendEvent(
      `${checked ? 'Select' : 'Deselect'}_All_BN_${event}`,
      this.analyticsScreen.value,
    );
  }

  protected changeSelectAll(isSelectingAll: boolean): void {
    this.isInterrupted = false;
    this.isSelectingAll.set(isSelectingAll);
    this.selectAll.emit(isSelectingAll);
  }

  /** Without a box, new numbers no longer come by themselves, until all are ticked again. */
  private followChoices(): void {
    const isComplete = isEverythingTicked(this.all());
    if (this.isSelectingAll() && !isComplete) {
      this.changeSelectAll(false);
      this.isInterrupted = true;
    } else if (this.isInterrupted && isComplete) {
      this.changeSelectAll(true);
    }
  }

  private announce(): void {
    this.choices.update((choices) => choices + 1);
    this.isPristine.set(false);
    if (this.showSelectAllToggle()) this.followChoices();
    this.selection.emit(this.all());
  }
}
