import { inject, Service } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { NEW_CONTACT_FRAGMENT, NEW_MESSAGE_FRAGMENT } from '@core/routing/route-paths.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { filterDefined } from '@core/utils/stream-operators.model';
import {
  BehaviorSubject,
  combineLatest,
  defer,
  EMPTY,
  finalize,
  first,
  map,
  merge,
  type Observable,
  of,
  skip,
  Subject,
  switchMap,
  takeUntil,
  tap,
} from 'rxjs';
import { InteractionsQuery } from '../interactions/interactions.query';
import { InteractionsService } from '../interactions/interactions.service';
import { NEW_CONTACT_ID, NEW_MESSAGE_ID } from '../interactions/placeholder-interaction.model';
import {
  getLinkWarning,
  readWorkplaceLink,
  type WorkplaceLink,
  withoutWorkplaceLink,
} from './request-link.model';

/**
 * Opens what links into the agent workplace lead to. It takes each link off the address at once, so
 * that a reload does not open it again, and tells the list and the thread what to bring into view.
 */
@Service()
export class WorkplaceLinksService {
  private readonly interactionsQuery = inject(InteractionsQuery);
  private readonly interactionsService = inject(InteractionsService);
  private readonly toast = inject(ToastNotificationsService);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly activatedRoute = inject(ActivatedRoute);
  private readonly router = inject(Router);

  private readonly taken = new Subject<void>();
  /** Emits when a link is taken, before it opens anything. */
  readonly taken$ = this.taken.asObservable();

  private readonly opening = new BehaviorSubject(false);
  /** Emits whether a link still looks for its interaction. Nothing else should open by itself then. */
  readonly isOpening$ = this.opening.asObservable();

  private readonly opened = new Subject<string>();
  /** Emits the interaction that a link has opened, for the list to scroll to. */
  readonly openedId$ = this.opened.asObservable();

  private readonly requestedLink = new BehaviorSubject<WorkplaceLink | null>(null);
  /**
   * Emits the request that the thread has to find, or null. The thread answers with
   * `finishRequest` once its history has loaded.
   */
  readonly requestGuid$ = this.requestedLink.pipe(map((link) => link?.requestGuid ?? null));

  /** Follows the address as long as it is subscribed to. */
  follow(): Observable<unknown> {
    const links$ = this.activatedRoute.queryParamMap.pipe(
      map(readWorkplaceLink),
      filterDefined(),
      map((link) => () => this.openLink(link)),
    );
    const fragments$ = this.activatedRoute.fragment.pipe(
      map((fragment) => {
        if (fragment === NEW_CONTACT_FRAGMENT) return () => this.openNewContact();
        return fragment === NEW_MESSAGE_FRAGMENT ? () => this.openNewMessage() : null;
      }),
      filterDefined(),
    );
    return merge(links$, fragments$).pipe(
      tap(() => {
        this.clearAddress();
        this.requestedLink.next(null);
        this.taken.next();
      }),
      switchMap((open) => open()),
      finalize(() => this.requestedLink.next(null)),
    );
  }

  /** Ends the search for the request. A link that has come with a warning shows it if it is not there. */
  finishRequest(isFound: boolean): void {
    const link = this.requestedLink.value;
    this.requestedLink.next(null);
    if (link && !isFound) this.warn(link);
  }

  private openLink(link: WorkplaceLink): Observable<unknown> {
    const { tab, interactionId } = link;
    return defer(async () => {
      this.opening.next(true);
      if (tab) await this.interactionsService.setActiveTab(tab);
      // The user may have stayed because of unsent files.
      return !tab || this.interactionsQuery.getActiveTab() === tab;
    }).pipe(
      switchMap((isOnTab) => {
        if (!isOnTab) return EMPTY;
        return interactionId ? this.find(interactionId) : of(null);
      }),
      switchMap((id) => this.show(link, id)),
      finalize(() => this.opening.next(false)),
    );
  }

  /**
   * Emits null if nobody has the id when the tab and all clients have loaded. Ends without a result
   * when the user opens somebody else meanwhile.
   */
  private find(id: string): Observable<string | null> {
    const query = this.interactionsQuery;
    const isLoaded$ = combineLatest([
      query.selectLoading(query.getActiveTab()),
      query.selectClientsLoaded(),
      query.selectLoadFailed('Clients'),
    ]).pipe(map(([isLoading, areLoaded, haveFailed]) => !isLoading && (areLoaded || haveFailed)));
    return combineLatest([query.selectEntity(id), isLoaded$]).pipe(
      first(([interaction, isLoaded]) => !!interaction || isLoaded),
      map(([interaction]) => interaction?.id ?? null),
      takeUntil(query.selectActiveId().pipe(skip(1))),
    );
  }

  private async show(link: WorkplaceLink, id: string | null): Promise<void> {
    if (id !== null) {
      await this.interactionsService.setActive(id);
      if (this.interactionsQuery.getActiveId() !== id) return;
      this.opened.next(id);
    }
    const canHoldRequest = id !== null || !link.interactionId;
    if (link.requestGuid && canHoldRequest) this.requestedLink.next(link);
    else this.warn(link);
  }

  private warn(link: WorkplaceLink): void {
    const warning = getLinkWarning(link, this.interactionsQuery.getActiveTab());
    if (!warning) return;
    this.toast.openWarning(warning.text);
    if (!warning.reason) return;
    const { value: screen } = this.analyticsScreen;
    this.analyticsService.sendEvent('AWS_Error', screen, { value: warning.reason });
  }

  private openNewContact(): Observable<unknown> {
    const show = () => this.opened.next(NEW_CONTACT_ID);
    return defer(() => this.interactionsService.newContact()).pipe(tap(show));
  }

  private openNewMessage(): Observable<unknown> {
    const show = () => this.opened.next(NEW_MESSAGE_ID);
    return defer(() => this.interactionsService.newMessage()).pipe(tap(show));
  }

  private clearAddress(): void {
    void this.router.navigate([], {
      queryParams: withoutWorkplaceLink,
      queryParamsHandling: 'merge',
      replaceUrl: true,
    });
  }
}
