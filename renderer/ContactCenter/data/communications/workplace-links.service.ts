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

/**
 * What a link opens in the agent workplace: a request, an interaction, or the editor for a new one.
 */
export type WorkplaceTarget = WorkplaceLink | 'new contact' | 'new message';

/**
 * Reads links to the agent workplace from the page URL, and removes them so that a reload doesn't
 * open them again. Then tells the thread which request to show.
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
   * Emits the guid of the request that the thread has to show, or null. The thread calls
   * `finishRequest` when its history has loaded.
   */
  readonly requestGuid$ = this.requestedLink.pipe(map((link) => link?.requestGuid ?? null));

  /** Emits each link that appears in the page URL. */
  selectTargets(): Observable<WorkplaceTarget> {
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

  /** Lets the thread look for the link's request, or shows a warning if no interaction is open. */
  showRequest(link: WorkplaceLink, isInteractionOpen: boolean): void {
    const canThreadSearch = !!link.requestGuid && isInteractionOpen;
    this.requestedLink.next(canThreadSearch ? link : null);
    if (!canThreadSearch) this.showWarning(link, isInteractionOpen);
  }

  /** Ends the search for the request. If the request wasn't found, shows the link's warning. */
  finishRequest(isFound: boolean): void {
    const link = this.requestedLink.value;
    this.requestedLink.next(null);
    if (link && !isFound) this.showWarning(link);
  }

  private showWarning(link: WorkplaceLink, isInteractionOpen = true): void {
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
