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

const contactNotFound: LinkWarning = {
  text: "We couldn't find this contact. It may have been deleted.",
};

/**
 * What a link opens in the agent workplace: a call or message, a client or colleague, or the editor
 * for a new client or message.
 */
export type WorkplaceTarget = WorkplaceLink | 'new contact' | 'new message';

/**
 * Reads a link to the agent workplace from the page URL, and tells the thread component which call
 * or message to show. Removes the link from the URL, so that a reload doesn't open it again.
 */
@Service()
export class WorkplaceLinksService {
  private readonly interactionsQuery = inject(InteractionsQuery);
  private readonly toast = inject(ToastNotificationsService);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly activatedRoute = inject(ActivatedRoute);
  private readonly router = inject(Router);

  /** The link to the call or message that the thread component is searching for. */
  private readonly searchedLink = new BehaviorSubject<WorkplaceLink | null>(null);
  /**
   * Emits the guid of the call or message that the thread component should scroll to, or null. The
   * component must call `finishRequest` when it has finished searching.
   */
  readonly requestGuid$ = this.searchedLink.pipe(map((link) => link?.requestGuid ?? null));

  /** Whenever a link appears in the page URL, emits the target of the link. */
  selectTargets(): Observable<WorkplaceTarget> {
    const links$ = this.activatedRoute.queryParamMap.pipe(map(readWorkplaceLink), filterDefined());
    const editors$ = this.activatedRoute.fragment.pipe(map(readEditorFragment), filterDefined());
    return merge(links$, editors$).pipe(
      tap(() => {
        this.removeLinkFromUrl();
        this.stopSearchForPreviousLink();
      }),
      finalize(() => this.stopSearchForPreviousLink()),
    );
  }

  /**
   * Makes the thread component search for the linked call or message. If no client or colleague is
   * open, or the link has no request guid, shows the link's warning instead.
   */
  showRequest(link: WorkplaceLink, isInteractionOpen: boolean): void {
    const canThreadSearch = !!link.requestGuid && isInteractionOpen;
    this.searchedLink.next(canThreadSearch ? link : null);
    if (canThreadSearch) return;
    const contactWarning = isInteractionOpen ? null : contactNotFound;
    this.showWarning(this.getWarning(link) ?? contactWarning);
  }

  /**
   * Call this when the search for the linked call or message has ended. If nothing was found, shows
   * the link's warning.
   */
  finishRequest(isFound: boolean): void {
    const link = this.searchedLink.value;
    this.searchedLink.next(null);
    if (link && !isFound) this.showWarning(this.getWarning(link));
  }

  private stopSearchForPreviousLink(): void {
    this.searchedLink.next(null);
  }

  private getWarning(link: WorkplaceLink): LinkWarning | null {
    return getLinkWarning(link, this.interactionsQuery.getActiveTab());
  }

  private showWarning(warning: LinkWarning | null): void {
    if (!warning) return;
    this.toast.openWarning(warning.text);
    if (!warning.reason) return;
    const { value: screen } = this.analyticsScreen;
    this.analyticsService.sendEvent('AWS_Error', screen, { value: warning.reason });
  }

  private removeLinkFromUrl(): void {
    void this.router.navigate([], {
      queryParams: withoutWorkplaceLink,
      queryParamsHandling: 'merge',
      replaceUrl: true,
    });
  }
}

function readEditorFragment(fragment: string | null): 'new contact' | 'new message' | null {
  if (fragment === NEW_CONTACT_FRAGMENT) return 'new contact';
  return fragment === NEW_MESSAGE_FRAGMENT ? 'new message' : null;
}
