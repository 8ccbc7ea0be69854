/*
 * Turns typed text and a chosen column into a report search. Text and type are linked signals that
 * adjust when columns are shown or hidden. The constructor joins them into one stream: text waits
 * for a pause in typing, is checked against the type's rules and, for clients, is resolved to
 * phone numbers. The result is emitted only if it differs from the current search. The parent must
 * store the emitted searches and column ids and pass them back through the inputs.
 */
import { NgComponentOutlet } from '@angular/common';
import {
  booleanAttribute,
  Component,
  computed,
  inject,
  input,
  linkedSignal,
  output,
  type Type,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { FormsModule } from '@angular/forms';
import { MatMenu, MatMenuContent, MatMenuItem, MatMenuTrigger } from '@angular/material/menu';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { SEARCH_TERM_LIMITS } from '@core/limits/search-term-limits.model';
import { deepEqual, objectKeys } from '@core/utils/object-utils.model';
import type { Interaction } from '@data/interactions/interaction.model';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import { findFilter, type ReportProfile } from '@data/reports/report-profile.model';
import {
  type ReportSearch,
  type ReportSearchType,
  reportSearchTypes,
  searchLengthLimits,
  searchTypeColumnIds,
} from '@data/reports/report-search.model';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import {
  IconFilterComponent,
  IconProfileComponent,
  IconStickyNoteComponent,
  IconWarningComponent,
} from '@ui-kit/icons/icons.component';
import { SearchInputComponent } from '@ui-kit/search/search-input.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { combineLatest, EMPTY, first, map, type Observable, of, switchMap, timer } from 'rxjs';
import { IconAudiofileComponent, IconSharpComponent } from '../icons/report-header-icons.component';
import {
  canSearch,
  getSearchHint,
  isInvalidText,
  isSearchable,
  searchLabels,
  toClientTarget,
  toSearchedNumber,
} from './report-search-bar.model';

/**
 * Applies to non-empty text only. Clearing the field takes effect without this delay.
 */
const SEARCH_DELAY_MS = 1000;

const icons: Record<ReportSearchType, Type<unknown>> = {
  client: IconProfileComponent,
  vtt: IconAudiofileComponent,
  message: IconAudiofileComponent,
  note: IconStickyNoteComponent,
  traceId: IconSharpComponent,
};

/**
 * Lets the user search one column of a call or message log. If the column is hidden, selecting it
 * makes it visible.
 */
@Component({
  selector: 'app-report-search-bar',
  imports: [
    FormsModule,
    IconFilterComponent,
    IconLabelDirective,
    IconWarningComponent,
    MatMenu,
    MatMenuContent,
    MatMenuItem,
    MatMenuTrigger,
    NgComponentOutlet,
    SearchInputComponent,
    TooltipDirective,
  ],
  templateUrl: './report-search-bar.component.html',
  styleUrl: './report-search-bar.component.scss',
})
export class ReportSearchBarComponent {
  readonly profile = input.required<ReportProfile>();
  /** The report's current search. Its type is preselected, but its text isn't restored. */
  readonly search = input.required<ReportSearch>();
  readonly shownColumnIds = input.required<readonly string[]>();
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly updated = output<ReportSearch>();
  /**
   * Emits the complete list of visible columns, not just the added one.
   */
  readonly columnsUpdated = output<string[]>();

  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly interactionsQuery = inject(InteractionsQuery);
  /**
   * Available only after the view has rendered, so it must not be read in the constructor.
   */
  private readonly field = viewChild.required(SearchInputComponent);

  /** The kind of data to search, such as notes. Null if no searchable column is visible. */
  protected readonly type = linkedSignal<readonly ReportSearchType[], ReportSearchType | null>({
    // Runs again when the visible columns change. The order of `reportSearchTypes` decides which
    // type is the fallback.
    source: () => reportSearchTypes.filter((type) => isSearchable(type, this.shownColumnIds())),
    computation: (available, previous) => {
      // Keeps the selected type while its column is visible, and otherwise takes the first
      // available one. If 'note' is selected and its column gets hidden, the first remaining type
      // replaces it. The `search` input counts only for the first value. It is untracked, so that
      // a search coming back from the parent can't change the selection.
      const type = previous ? previous.value : (untracked(this.search).type ?? 'client');
      return type && available.includes(type) ? type : (available[0] ?? null);
    },
  });
  /**
   * The text in the search field. The text is empty at first, so the constructor emits an empty
   * search, which replaces the search from the previous visit.
   */
  protected readonly text = linkedSignal<boolean, string>({
    // The source is a boolean, so switching between two types keeps the text. Only losing the last
    // searchable column clears it, which in turn emits an empty search.
    source: () => this.type() === null,
    computation: (isLocked, previous) => (isLocked ? '' : (previous?.value ?? '')),
  });
  /**
   * Since computed signals ignore equal values, adding a space at the end doesn't restart the
   * delay.
   */
  private readonly searchedText = computed(() => this.text().trim());

  protected readonly view = computed(() => {
    const [type, text] = [this.type(), this.searchedText()];
    // Without a type there is no column to search, so neutral texts without a limit are used.
    if (!type) return { placeholder: 'Search...', maxlength: null, hint: null, isInvalid: false };
    return {
      placeholder: searchLabels[type].placeholder,
      maxlength: searchLengthLimits[type] ?? SEARCH_TERM_LIMITS.max,
      hint: getSearchHint(text, type),
      isInvalid: isInvalidText(text, type),
    };
  });
  protected readonly types = computed(() => {
    const offered = findFilter(this.profile(), 'search')?.acceptableProperties ?? [];
    const { columns } = this.profile().reportStructure;
    // Starting from the keys of `searchLabels` keeps the menu order independent of the order in
    // the profile.
    return objectKeys(searchLabels)
      .filter((type) => offered.includes(type))
      .map((type) => {
        // May be undefined if the report has no such column. The tooltip needs the column's name,
        // so it is left out then.
        const column = columns.find(({ id }) => id === searchTypeColumnIds[type]);
        const isHidden = !isSearchable(type, this.shownColumnIds());
        const tooltip =
          isHidden && column
            ? `${column.name} is hidden, click here to display and start searching`
            : null;
        return { type, label: searchLabels[type].label, icon: icons[type], isHidden, tooltip };
      });
  });

  constructor() {
    const type$ = toObservable(this.type);
    // The outer `switchMap` drops a pending delay or client lookup as soon as the text changes, so
    // an outdated result can't arrive late. The type is observed only after the delay.
    // `toObservable` replays its latest value, so the search starts at once with the current type,
    // and a later change of type searches the same text again without another delay.
    toObservable(this.searchedText)
      .pipe(
        switchMap((text) => {
          // Both branches emit once. The value itself is ignored.
          const delay$ = text ? timer(SEARCH_DELAY_MS) : of(0);
          return delay$.pipe(
            switchMap(() => type$),
            switchMap((type) => this.createSearch(text, type)),
          );
        }),
        takeUntilDestroyed(),
      )
      .subscribe((search) => this.emitChange(search));
  }

  protected selectType(type: ReportSearchType): void {
    const shownColumnIds = this.shownColumnIds();
    if (!isSearchable(type, shownColumnIds)) {
      // The hidden column is requested first, but the input changes only once the parent has
      // passed the new list back. By then `type` is already set, so its recomputation finds the
      // type available and keeps it.
      this.columnsUpdated.emit([...shownColumnIds, searchTypeColumnIds[type]]);
    }
    this.type.set(type);
    this.field().focus();
  }

  private emitChange(search: ReportSearch): void {
    // Prevents a reload when the result equals the current search, for example after typing a
    // character and deleting it again.
    if (deepEqual(search, this.search())) return;
    const { type, input } = search;
    // A cleared search has no `input`, so it is emitted below but not counted as a search.
    if (type && input) {
      this.analyticsService.sendEvent('Reports_Search', this.analyticsScreen.value, {
        'Search Type': type,
        'Search Value': input,
      });
    }
    this.updated.emit(search);
  }

  /** Emits nothing if the text can't be searched, for example because it is too short. */
  private createSearch(text: string, type: ReportSearchType | null): Observable<ReportSearch> {
    // Clearing is always possible, even without a type, so this comes before the checks that
    // reject text.
    if (!text) return of({ type, target: '' });
    if (!type || !canSearch(text, type)) return EMPTY;
    const target$ = type === 'client' ? this.findClientTarget(text) : of(text);
    // `input` keeps what the user typed, because `target` may be a list of phone numbers instead.
    return target$.pipe(map((target) => ({ type, target, input: text })));
  }

  private findClientTarget(text: string): Observable<string | string[]> {
    // A number needs no lookup: '(512) 555-01 00' becomes '5125550100' without waiting for the
    // clients.
    const number = toSearchedNumber(text);
    if (number) return of(number);
    // `first` takes one snapshot of the matches. Without it, each later change to the clients
    // could start the search again.
    return this.whenClientsLoaded().pipe(
      switchMap(() => this.interactionsQuery.selectByName(text)),
      first(),
      map((clients: readonly Interaction[]) => toClientTarget(text, clients)),
    );
  }

  /** Waits for the clients to load. Until then, a search by name wouldn't find anyone. */
  private whenClientsLoaded(): Observable<unknown> {
    // A failed load also ends the wait, or the search would never run. `toClientTarget` then falls
    // back to the typed text if no numbers are found.
    return combineLatest([
      this.interactionsQuery.selectClientsLoaded(),
      this.interactionsQuery.selectLoadFailed('Clients'),
    ]).pipe(first(([areLoaded, haveFailed]) => areLoaded || haveFailed));
  }
}
