/*
 * Shows the account's North American numbers as a searchable list with checkboxes and emits the
 * selection after each change. Data flows through computed signals: `candidates` become `options`,
 * the search narrows them to `matching`, and `summary` and `state` follow from there. Clicks take
 * the opposite way, through `changeSelection`, which updates the local selection and then informs
 * the parent. The parent stays in charge, since a new `selectedIds` value replaces the local
 * selection.
 */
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
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { ScrollingModule } from '@angular/cdk/scrolling';
import { FormsModule } from '@angular/forms';
import { RouterLink } from '@angular/router';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { IPC_PLATFORM, isDesktopPlatform } from '@core/platform/window';
import { LegacyRoutePaths, RoutePaths } from '@core/routing/route-paths.model';
import { CountBadgeComponent } from '@ui-kit/badges/count-badge.component';
import { EmptyResultsComponent } from '@ui-kit/empty-results/empty-results.component';
import { NotFoundResultComponent } from '@ui-kit/empty-results/not-found-result.component';
import {
  IconInfoComponent,
  IconPlusComponent,
  IconRefreshComponent,
} from '@ui-kit/icons/icons.component';
import { ListItemComponent, type ListItemChange } from '@ui-kit/lists/list-item.component';
import {
  NoopCheckboxComponent,
  type NoopCheckboxChange,
} from '@ui-kit/lists/noop-checkbox.component';
import { ScrollbarComponent } from '@ui-kit/scroll/scrollbar.component';
import { VScrollDirective } from '@ui-kit/scroll/scroll-edges.directive';
import { SearchInputComponent } from '@ui-kit/search/search-input.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import type { TooltipContent } from '@ui-kit/tooltip/tooltip.model';
import { LoadFailureComponent } from '@ui-kit/empty-results/load-failure.component';
import { debounceTime } from 'rxjs';
import { BusinessNumbersAccessService } from '../access/business-numbers-access.service';
import {
  type BusinessNumberOption,
  filterNumberOptions,
  isNorthAmerican,
  summarizeSelection,
  toNumberOption,
} from './business-number-options.model';
import { BusinessNumbersQuery } from './business-numbers.query';

const SEARCH_PAUSE_MS = 400;

/** Lets the user choose the numbers that a campaign calls from. */
@Component({
  selector: 'app-business-numbers-selector',
  imports: [
    CountBadgeComponent,
    EmptyResultsComponent,
    FormsModule,
    IconInfoComponent,
    IconPlusComponent,
    IconRefreshComponent,
    LoadFailureComponent,
    ListItemComponent,
    NoopCheckboxComponent,
    NotFoundResultComponent,
    RouterLink,
    ScrollbarComponent,
    ScrollingModule,
    SearchInputComponent,
    TooltipDirective,
    VScrollDirective,
  ],
  templateUrl: './business-numbers-selector.component.html',
  styleUrl: './business-numbers-selector.component.scss',
  host: { '[class]': 'viewMode()' },
})
export class BusinessNumbersSelectorComponent {
  readonly selectedIds = input<readonly string[]>([]);
  /**
   * Lets the parent show the loading state for its own reasons, in addition to the loading of the
   * numbers.
   */
  readonly loading = input(false, { transform: booleanAttribute });
  /**
   * Also becomes the CSS class of the host element.
   */
  readonly viewMode = input<'column' | 'wrapped'>('column');
  readonly tooltip = input<TooltipContent>('');
  readonly showAddNumber = input(false, { transform: booleanAttribute });
  readonly showAddNumberNoticeIcon = input(false, { transform: booleanAttribute });
  readonly addNumberNoticeText = input('');
  readonly showRefresh = input(false, { transform: booleanAttribute });
  /** The reasons why the user should select certain numbers, by phone number. */
  readonly notices = input<Readonly<Record<string, string>>>({});
  /** Emits all selected numbers after each change. */
  readonly changed = output<string[]>();
  readonly reload = output();

  protected readonly businessNumbersQuery = inject(BusinessNumbersQuery);
  private readonly businessNumbersAccessService = inject(BusinessNumbersAccessService);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly isDesktop = isDesktopPlatform(inject(IPC_PLATFORM));

  protected readonly numbersPath = ['/', RoutePaths.legacy, LegacyRoutePaths.numbers];
  protected readonly mayAdd = this.businessNumbersAccessService.mayAdd();

  private readonly status = this.businessNumbersQuery.selectSignal((query) => query.getValue());
  /**
   * Pairs each number with the user's right to manage it. Unmanageable numbers are kept at this
   * point, because `options` may still need them and `state` uses them to tell "unmanageable" from
   * "none".
   */
  private readonly candidates = this.businessNumbersQuery.selectSignal((query) =>
    query.getAll({ filterBy: isNorthAmerican }).map((number) => ({
      number,
      isManageable: this.businessNumbersAccessService.hasJournalAccessToBn(number.number),
    })),
  );
  /**
   * Can contain numbers that were deleted from the account. `changeSelection` doesn't emit them.
   */
  protected readonly selected = linkedSignal(() => new Set(this.selectedIds()));
  /**
   * A number that the user can't manage is listed only while it is selected, and then as disabled.
   * The notice suggests selecting a number, so it is dropped once the number is selected.
   */
  protected readonly options = computed(() =>
    this.candidates()
      .filter(({ number, isManageable }) => isManageable || this.selected().has(number.number))
      .map(({ number, isManageable }) =>
        toNumberOption(number, {
          isManageable,
          notice: this.selected().has(number.number) ? undefined : this.notices()[number.number],
        }),
      ),
  );
  /**
   * Counts options rather than the size of `selected`, which can contain numbers that aren't
   * listed. The search doesn't affect this count.
   */
  protected readonly selectedCount = computed(
    () => this.options().filter(({ id }) => this.selected().has(id)).length,
  );

  protected readonly searchText = signal('');
  /**
   * Follows `searchText` once typing has paused, so the list isn't filtered on each keystroke. The
   * initial value makes the full list available right away.
   */
  protected readonly search = toSignal(
    toObservable(this.searchText).pipe(debounceTime(SEARCH_PAUSE_MS)),
    { initialValue: '' },
  );
  protected readonly matching = computed(() => filterNumberOptions(this.options(), this.search()));
  protected readonly summary = computed(() => summarizeSelection(this.matching(), this.selected()));
  /**
   * The order of the checks matters. A load error counts only while nothing is cached, so a failed
   * reload leaves the earlier list on screen. Without cache or error the first load is still to
   * come, which shows as loading. An empty list is examined before the search, so that "unmatched"
   * always means that there are options but none fits.
   */
  protected readonly state = computed(
    (): 'loading' | 'failed' | 'none' | 'unmanageable' | 'unmatched' | 'filled' => {
      const { cached, loading, error } = this.status();
      if (this.loading() || loading) return 'loading';
      if (!cached) return error ? 'failed' : 'loading';
      if (this.options().length === 0)
        return this.candidates().length > 0 ? 'unmanageable' : 'none';
      return this.matching().length > 0 ? 'filled' : 'unmatched';
    },
  );
  protected readonly addNumberTooltip = computed((): TooltipContent => {
    const options = this.isDesktop ? { subText: 'Opens in browser', showBrowserIcon: true } : {};
    return { body: this.addNumberNoticeText(), options };
  });

  /**
   * Identifies rows by phone number. `options` creates new objects whenever it is recomputed, so
   * object identity would make unchanged rows look new.
   */
  protected readonly toId = (_: number, { id }: BusinessNumberOption) => id;

  protected toTooltip({ id, isDisabled }: BusinessNumberOption): string | undefined {
    // The missing right takes precedence over any notice.
    if (isDisabled) {
      return "You can't manage this business number. Contact admin for assistance.";
    }
    return this.selected().has(id) ? undefined : this.notices()[id];
  }

  /**
   * Affects only enabled options among the search results. Selected numbers that are disabled or
   * hidden by the search keep their state.
   */
  protected toggleAll({ source: checkbox, checked }: NoopCheckboxChange): void {
    const enabledOptions = this.matching().filter(({ isDisabled }) => !isDisabled);
    const enabledIds = enabledOptions.map(({ id }) => id);
    // A click on a partial selection clears it. With one of two options selected, `checked`
    // arrives as true but both ids are removed; the next click selects both. The flag has to be
    // read before `changeSelection` updates the summary.
    const clearsPartialSelection = checkbox.indeterminate;
    this.changeSelection(enabledIds, checked && !clearsPartialSelection);
  }

  protected toggle({ item, checked }: ListItemChange): void {
    this.changeSelection([item.id], checked);
  }

  protected reportAddNumber(): void {
    this.analyticsService.sendEvent('Open_numbers_section', this.analyticsScreen.value);
  }

  private changeSelection(ids: readonly string[], isSelected: boolean): void {
    // Works on a copy, because a signal compares by identity and wouldn't notify anyone if the
    // same set were changed and set again.
    const selectedIds = new Set(this.selected());
    for (const id of ids) {
      if (isSelected) selectedIds.add(id);
      else selectedIds.delete(id);
    }
    this.selected.set(selectedIds);
    // Deleted numbers stay in the local selection but are left out here, so the parent never
    // receives a number that the account no longer has.
    const existingIds = [...selectedIds].filter((id) => this.businessNumbersQuery.hasEntity(id));
    this.changed.emit(existingIds);
  }
}
