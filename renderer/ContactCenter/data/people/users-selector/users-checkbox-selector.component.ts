/*
 * Lets the user pick several members from a searchable list and emits the selected guids after
 * each change. The members from the store pass through a chain of computed signals: the `only`
 * restriction, the name search, the "Only selected users" filter, and a split into members who can
 * and can't be changed. The selection is a separate map, so members hidden by a search stay
 * selected. Search input is debounced before it reaches the chain, and the limit for bulk
 * operations decides which options are disabled.
 */
import { SlicePipe } from '@angular/common';
import {
  booleanAttribute,
  Component,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  output,
  signal,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { ArrowKeysDirective } from '@ui-kit/directives/arrow-keys.directive';
import { NotFoundResultComponent } from '@ui-kit/empty-results/not-found-result.component';
import type { NoopCheckboxChange } from '@ui-kit/lists/noop-checkbox.component';
import { RowWindowDirective } from '@ui-kit/scroll/row-window.directive';
import { ScrollbarComponent } from '@ui-kit/scroll/scrollbar.component';
import { VScrollDirective } from '@ui-kit/scroll/scroll-edges.directive';
import { LoadFailureComponent } from '@ui-kit/empty-results/load-failure.component';
import { concat, debounceTime, filter, map, of, Subject, switchMap, timer } from 'rxjs';
import { getBulkOperationsLimitText } from '../../user-details/user-details.model';
import { UsersQuery } from '../../users/users.query';
import { ListHeaderComponent } from './list-header.component';
import { UserOptionComponent } from './user-option.component';
import { filterUsersByName, listSelected, createSelection } from './users-selection.model';

const SEARCH_PAUSE_MS = 300;
/**
 * Filtering itself is immediate. This is how long the loading state is shown after a new search,
 * so matches appear about 300 + 200 = 500 ms after the last keystroke.
 */
const SEARCH_DURATION_MS = 200;
const ROW_HEIGHT = 72;
const DIVIDER_HEIGHT = 40;

@Component({
  selector: 'app-users-checkbox-selector',
  imports: [
    ArrowKeysDirective,
    ListHeaderComponent,
    LoadFailureComponent,
    NotFoundResultComponent,
    RowWindowDirective,
    ScrollbarComponent,
    SlicePipe,
    UserOptionComponent,
    VScrollDirective,
  ],
  templateUrl: './users-checkbox-selector.component.html',
  styleUrl: './users-checkbox-selector.component.scss',
})
export class UsersCheckboxSelectorComponent {
  readonly heading = input<string | null>(null);
  /** Shows "Cancel" and "Apply". */
  readonly useControls = input(false, { transform: booleanAttribute });
  readonly selectedGuids = input<readonly string[]>([]);
  /** Whether the selection is limited to the maximum number of users for bulk operations. */
  readonly limitSelection = input(false, { transform: booleanAttribute });
  readonly loading = input(false, { transform: booleanAttribute });
  /** The guids of the users to show. Null shows all users. */
  readonly only = input<readonly string[] | null>(null);
  /** The guids of users whom the signed-in user can't change. */
  readonly disableGuids = input<readonly string[] | null>(null);
  /** Emits the guids of all selected users after each change. */
  readonly selected = output<string[]>();
  /** Emits true for "Apply", and false for "Cancel" or the close button. */
  readonly apply = output<boolean>();

  protected readonly usersQuery = inject(UsersQuery);
  private readonly status = this.usersQuery.selectSignal((query) => query.getValue());
  private readonly users = toSignal(
    this.usersQuery.selectAll({ filterBy: ({ is_deleted }) => !is_deleted }),
    { initialValue: [] },
  );
  private readonly batchLimit = toSignal(inject(ConfigStateQuery).$usersBatchLimit);

  /**
   * Null and an empty array differ: null lets everybody through, while an empty array leaves
   * nobody. The order is that of the store, not of `only`.
   */
  protected readonly candidates = computed(() => {
    const only = this.only();
    if (!only) return this.users();
    const guids = new Set(only);
    return this.users().filter(({ userGuid }) => guids.has(userGuid));
  });
  /**
   * Can be changed locally, but is rebuilt whenever the parent passes another array, even one with
   * the same contents. A rebuild forgets the entries of deselected users.
   */
  protected readonly selection = linkedSignal(() => createSelection(this.selectedGuids()));
  /**
   * Includes selected users whom the search or `only` currently hides.
   */
  protected readonly selectedCount = computed(() => listSelected(this.selection()).length);

  private readonly searches = new Subject<string>();
  protected readonly search = signal('');
  private readonly isSearching = signal(false);
  private readonly matchingUsers = computed(() =>
    filterUsersByName(this.candidates(), this.search()),
  );
  protected readonly onlySelected = signal(false);
  private readonly visibleUsers = computed(() => {
    if (!this.onlySelected()) return this.matchingUsers();
    const selection = this.selection();
    return this.matchingUsers().filter(({ userGuid }) => selection.get(userGuid));
  });
  /**
   * `new Set(null)` is empty, so null disables nobody.
   */
  private readonly disabledGuids = computed(() => new Set(this.disableGuids()));
  protected readonly selectableUsers = computed(() => {
    const disabledGuids = this.disabledGuids();
    if (disabledGuids.size === 0) return this.visibleUsers();
    return this.visibleUsers().filter(({ userGuid }) => !disabledGuids.has(userGuid));
  });
  /**
   * Empty while only selected users are shown, so that view has no divider.
   */
  private readonly unselectableUsers = computed(() => {
    const disabledGuids = this.disabledGuids();
    if (disabledGuids.size === 0 || this.onlySelected()) return [];
    return this.visibleUsers().filter(({ userGuid }) => disabledGuids.has(userGuid));
  });
  protected readonly options = computed(() =>
    this.unselectableUsers().length > 0
      ? [...this.selectableUsers(), ...this.unselectableUsers()]
      : this.selectableUsers(),
  );
  /**
   * The index of the first user who can't be selected. A divider is shown above this user. -1 means
   * that there is no divider.
   */
  protected readonly dividerIndex = computed(() =>
    this.selectableUsers().length > 0 && this.unselectableUsers().length > 0
      ? this.selectableUsers().length
      : -1,
  );
  /**
   * With two selectable users followed by two others, `dividerIndex` is 2 and the heights are 72,
   * 72, 112 and 72, since the third row also holds the divider.
   */
  protected readonly rowHeights = computed(() => {
    const dividerIndex = this.dividerIndex();
    return this.options().map(
      (_, index) => ROW_HEIGHT + (index === dividerIndex ? DIVIDER_HEIGHT : 0),
    );
  });

  /**
   * Infinity stands for no limit, and also applies until the configuration has delivered one. It
   * works unchanged in the comparison below and in `slice`.
   */
  private readonly limit = computed(() =>
    this.limitSelection() ? (this.batchLimit() ?? Infinity) : Infinity,
  );
  /**
   * Uses `>=` because the guids passed in by the parent may already exceed the limit.
   */
  private readonly isLimitReached = computed(() => this.selectedCount() >= this.limit());

  protected readonly isLoading = computed(() => this.loading() || this.status().loading);
  /**
   * The order of the checks matters. A search without matches is reported at once, without a
   * loading state first. Loading hides an earlier error, and an error counts as a failure only if
   * there are no users to show.
   */
  protected readonly state = computed((): 'loading' | 'failed' | 'unmatched' | 'filled' => {
    const { error } = this.status();
    if (this.search().trim() && this.options().length === 0) return 'unmatched';
    if (this.isLoading() || this.isSearching()) return 'loading';
    return error && this.users().length === 0 ? 'failed' : 'filled';
  });

  constructor() {
    // Typing "an" and then "ann" within 300 ms searches only for "ann". A new search during the
    // 200 ms loading phase makes `switchMap` drop the old timer, which would otherwise end the
    // loading state too early. `takeUntilDestroyed` without an argument needs an injection
    // context, so this belongs in the constructor.
    this.searches
      .pipe(
        debounceTime(SEARCH_PAUSE_MS),
        // The search field emits its text even if this component has set it.
        filter((text) => text !== this.search()),
        switchMap((text) => {
          this.search.set(text);
          return concat(of(true), timer(SEARCH_DURATION_MS).pipe(map(() => false)));
        }),
        takeUntilDestroyed(),
      )
      .subscribe((isSearching) => this.isSearching.set(isSearching));
    // Turns off "Only selected users" if the list would be empty, for example after the user has
    // deselected the last member.
    effect(() => {
      // A search that matches none of the selected users empties the list too, and so also turns
      // the filter off.
      if (this.onlySelected() && this.visibleUsers().length === 0) this.onlySelected.set(false);
    });
  }

  protected updateSearch(text: string | null): void {
    if (text !== null) this.searches.next(text);
  }

  /**
   * A partial selection is cleared, whatever `checked` says. Otherwise checking selects the first
   * selectable users up to the limit: with 80 users and a limit of 50, the first 50. The new map
   * replaces the old selection instead of adding to it.
   */
  protected toggleAll({ source: checkbox, checked }: NoopCheckboxChange): void {
    const clearsPartialSelection = checkbox.indeterminate;
    const isSelectingAll = checked && !clearsPartialSelection;
    const selectableGuids = this.selectableUsers().map(({ userGuid }) => userGuid);
    const selectedGuids = isSelectingAll ? selectableGuids.slice(0, this.limit()) : [];
    this.selection.set(createSelection(selectedGuids));
    this.emitSelected();
  }

  /**
   * Copies the map, because a signal compares by reference and would not notice a change inside
   * the same map.
   */
  protected toggle(guid: string, isSelected: boolean): void {
    this.selection.update((selection) => new Map(selection).set(guid, isSelected));
    this.emitSelected();
  }

  protected isSelected(guid: string): boolean {
    return !!this.selection().get(guid);
  }

  /**
   * Selected users are exempt, so that they can still be deselected once the limit is reached.
   */
  protected isLimited(guid: string): boolean {
    return this.isLimitReached() && !this.isSelected(guid);
  }

  /**
   * A user in `disableGuids` stays disabled even when selected.
   */
  protected isDisabled(guid: string): boolean {
    return this.disabledGuids().has(guid) || this.isLimited(guid);
  }

  /**
   * Explains only the limit; a user disabled through `disableGuids` alone gets no text. The number
   * is finite here, because a count can't reach a limit of Infinity.
   */
  protected toTooltip(guid: string): string | null {
    return this.isLimited(guid) ? getBulkOperationsLimitText(this.limit()) : null;
  }

  /**
   * Runs whether or not `useControls` is set, so the parent knows the selection before "Apply" is
   * clicked.
   */
  private emitSelected(): void {
    this.selected.emit(listSelected(this.selection()));
  }
}
