import { inject, Service } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { NEW_CONTACT_FRAGMENT, NEW_MESSAGE_FRAGMENT } from '@core/routing/route-paths.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { filterDefined } from '@core/utils/stream-operators.model';
import { BehaviorSubject, finalize, map, merge, type Observable, tap } from 'rxjs';
import { InteractionsQuery } from '../interactions/interactions.query';
import {
  getLinkWarning,
  type LinkWarning,
  readWorkplaceLink,
  type WorkplaceLink,
  withoutWorkplaceLink,
} from './request-link.model';

const notFound: LinkWarning = {
  text: "We couldn't find this contact. It may have been deleted.",
};

/** What an address asks the agent workplace to open or to begin. */
export type WorkplaceTarget = WorkplaceLink | 'new contact' | 'new message';

/**
 * Reads the links into the agent workplace. It takes each one off the address at once, so that a
 * reload does not open it again, and tells the thread which request to bring into view.
 */
@Service()
export class WorkplaceLinksService {
  private readonly interactionsQuery = inject(InteractionsQuery);
  private readonly toast = inject(ToastNotificationsService);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly activatedRoute = inject(ActivatedRoute);
  private readonly router = inject(Router);

  private readonly requestedLink = new BehaviorSubject<WorkplaceLink | null>(null);
  /**
   * Emits the request that the thread has to find, or null. The thread answers with
   * `finishRequest` once its history has loaded.
   */
  readonly requestGuid$ = this.requestedLink.pipe(map((link) => link?.requestGuid ?? null));

  /** Follows the address as long as it is subscribed to. */
  follow(): Observable<WorkplaceTarget> {
    const links$ = this.activatedRoute.queryParamMap.pipe(map(readWorkplaceLink), filterDefined());
    const fragments$ = this.activatedRoute.fragment.pipe(
      map((fragment) => {
        if (fragment === NEW_CONTACT_FRAGMENT) return 'new contact';
        return fragment === NEW_MESSAGE_FRAGMENT ? 'new message' : null;
      }),
      filterDefined(),
    );
    return merge(links$, fragments$).pipe(
      tap(() => {
        this.clearAddress();
        this.requestedLink.next(null);
      }),
      finalize(() => this.requestedLink.next(null)),
    );
  }

  /** Hands the request of a link over to the thread, or warns if there is nowhere to look for it. */
  show(link: WorkplaceLink, isInteractionOpen: boolean): void {
    const isWithThread = !!link.requestGuid && isInteractionOpen;
    this.requestedLink.next(isWithThread ? link : null);
    if (!isWithThread) this.warn(link, isInteractionOpen);
  }

  /** Ends the search for the request. A link that has come with a warning shows it if it is not there. */
  finishRequest(isFound: boolean): void {
    const link = this.requestedLink.value;
    this.requestedLink.next(null);
    if (link && !isFound) this.warn(link);
  }

  private warn(link: WorkplaceLink, isInteractionOpen = true): void {
    const warning =
      getLinkWarning(link, this.interactionsQuery.getActiveTab()) ??
      (isInteractionOpen ? null : notFound);
    if (!warning) return;
    this.toast.openWarning(warning.text);
    if (!warning.reason) return;
    const { value: screen } = this.analyticsScreen;
    this.analyticsService.sendEvent('AWS_Error', screen, { value: warning.reason });
  }

  private clearAddress(): void {
    void this.router.navigate([], {
      queryParams: withoutWorkplaceLink,
      queryParamsHandling: 'merge',
      replaceUrl: true,
    });
  }
}
