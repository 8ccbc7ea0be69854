/*
 * Turns typing in the search field into searches in SearchStore and opens the result that the user
 * picks. The text goes from the form control through a delayed stream to load or reset of the
 * store, whose signals then supply the results. Row heights are calculated from these results, not
 * measured. Destroying the component resets the store, so a search ends together with its field.
 */
import { SlicePipe } from '@angular/common';
import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  inject,
  output,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { RouterLink } from '@angular/router';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { SEARCH_TERM_LIMITS, validateSearchTerm } from '@core/limits/search-term-limits.model';
import { RoutePaths } from '@core/routing/route-paths.model';
import type { Interaction } from '@data/interactions/interaction.model';
import { ReportAccessControlService } from '@data/access/report-access-control.service';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import { ChevronComponent } from '@ui-kit/buttons/chevron.component';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { ArrowKeysDirective } from '@ui-kit/directives/arrow-keys.directive';
import { EmptyResultsComponent } from '@ui-kit/empty-results/empty-results.component';
import { LocalNotificationComponent } from '@ui-kit/page-notification/local-notification.component';
import { RowWindowDirective } from '@ui-kit/scroll/row-window.directive';
import { addHeights } from '@ui-kit/scroll/row-window.model';
import { ScrollbarComponent } from '@ui-kit/scroll/scrollbar.component';
import { VScrollDirective } from '@ui-kit/scroll/scroll-edges.directive';
import { SearchInputComponent } from '@ui-kit/search/search-input.component';
import { debounce, distinctUntilChanged, map, timer } from 'rxjs';
import { OpeningService } from '../opening/opening.service';
import { ContactsListItemSkeletonComponent } from '../contacts-list/contacts-list-item-skeleton.component';
import { ContactsSearchItemComponent } from './contacts-search-item.component';
import { getResultHeight } from './contacts-search.model';
import { SearchStore } from './search.store';

/**
 * Counted from the last keystroke, so a word typed quickly starts one search and not one for each
 * letter.
 */
const TYPING_PAUSE_MS = 1000;
const reportsPath = `/${RoutePaths.reports}`;
const NOTIFICATION_TEXT =
  'For calls/messages older than 7\u00A0days, use full number:\u00A0+1\u00A0555\u00A0555\u00A05555';

/** Search field with its results, shown instead of the tabs while the user is searching. */
@Component({
  selector: 'app-contacts-search',
  imports: [
    ArrowKeysDirective,
    ChevronComponent,
    ContactsListItemSkeletonComponent,
    ContactsSearchItemComponent,
    EmptyResultsComponent,
    IconLabelDirective,
    LocalNotificationComponent,
    ReactiveFormsModule,
    RouterLink,
    RowWindowDirective,
    ScrollbarComponent,
    SearchInputComponent,
    SlicePipe,
    VScrollDirective,
  ],
  templateUrl: './contacts-search.component.html',
  styleUrl: './contacts-search.component.scss',
})
export class ContactsSearchComponent {
  protected readonly store = inject(SearchStore);
  private readonly interactionsQuery = inject(InteractionsQuery);
  private readonly opening = inject(OpeningService);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);

  readonly cancelSearch = output();

  private readonly field = viewChild.required(SearchInputComponent);
  protected readonly reportsPath = reportsPath;
  protected readonly mayViewReports = inject(ReportAccessControlService).mayViewPage();
  /**
   * Angular directives have no effect inside an HTML string, so the link is a plain href with the
   * route after "#".
   */
  protected readonly notice = this.mayViewReports
    ? `${NOTIFICATION_TEXT} or check <a href="#${reportsPath}">Reports</a>`
    : NOTIFICATION_TEXT;
  protected readonly search = new FormControl('', { nonNullable: true });
  /**
   * Follows the field without the typing pause, so the hint changes at once while the search still
   * waits.
   */
  private readonly text = toSignal(this.search.valueChanges, { initialValue: '' });
  protected readonly hint = computed(() => (this.text() ? validateSearchTerm(this.text()) : null));
  protected readonly activeId = toSignal(this.interactionsQuery.selectActiveId());

  /**
   * Uses the search string of the store, not the text in the field, because the results on screen
   * belong to the earlier search during the typing pause. A result with four matching numbers has
   * 1 + 3 + 1 lines, which makes 2 * 8 + 5 * 20 = 116 px.
   */
  protected readonly heights = computed(() => {
    const search = this.store.searchString() ?? '';
    return this.store.results().map((result) => getResultHeight(result, search));
  });
  /** The bottom edge of each result, in px from the top of the list. */
  protected readonly ends = computed(() => addHeights(this.heights()));

  constructor() {
    // Also makes the store ignore the answer of a search that is still running.
    inject(DestroyRef).onDestroy(() => this.store.reset());
    // The search input doesn't exist until the view has rendered, so it can't get the focus
    // directly in the constructor.
    afterNextRender(() => this.field().focus());
    // The order of the operators matters. If "ann" becomes "anna" and then "ann" again within the
    // pause, distinctUntilChanged sees "ann" twice and doesn't repeat the search.
    this.search.valueChanges
      .pipe(
        map((text) => text ?? ''),
        // Clearing the field ends the search without a delay.
        debounce((text) => timer(text ? TYPING_PAUSE_MS : 0)),
        distinctUntilChanged(),
        takeUntilDestroyed(),
      )
      .subscribe((text) => {
        // Spaces at the ends don't count towards the minimum length, but the store gets the text
        // as typed. Text that is too short removes the earlier results.
        if (text.trim().length < SEARCH_TERM_LIMITS.min) this.store.reset();
        else void this.store.load(text);
      });
  }

  protected open(result: Interaction): void {
    // Prefer the interaction from the list, because the search result may be outdated.
    const isKnown = this.interactionsQuery.hasEntity(result.id);
    // A result that isn't in the list, such as a number without a contact, is passed as a whole
    // object, because its id alone wouldn't lead to an entity.
    this.opening.open(isKnown ? result.id : result);
  }

  protected retry(): void {
    // Calls the store directly, because the stream above would drop a text that hasn't changed.
    void this.store.load(this.search.value);
  }

  /**
   * The store isn't reset here. That happens when this component is destroyed.
   */
  protected close(): void {
    this.sendEvent('Close_Search');
    this.cancelSearch.emit();
  }

  protected sendEvent(name: 'Close_Search' | 'Clear_Search'): void {
    this.analyticsService.sendEvent(name, this.analyticsScreen.value);
  }
}
