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
 * What a link opens in the agent workplace: a call or message, a client or colleague, or the editor
 * for a new client or message.
 */
export type WorkplaceTarget = WorkplaceLink | 'new contact' | 'new message';

/**
 * Reads a link to the agent workplace from the page URL, and tells the thread which call or message
 * to show. Removes the link from the URL, so that reloading the page doesn't open it again.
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
   * Emits the guid of the call or message that the thread should scroll to, or null. The thread
   * must call `finishRequest` when its search for the guid has ended.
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

  /**
   * Makes the open thread search for the linked call or message. If no thread is open or the link
   * has no request guid, shows the link's warning instead.
   */
  showRequest(link: WorkplaceLink, isInteractionOpen: boolean): void {
    const canThreadSearch = !!link.requestGuid && isInteractionOpen;
    this.requestedLink.next(canThreadSearch ? link : null);
    if (!canThreadSearch) this.showWarning(link, isInteractionOpen);
  }

  /**
   * Ends the thread's search for the linked call or message. If it wasn't found, shows the link's
   * warning.
   */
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
