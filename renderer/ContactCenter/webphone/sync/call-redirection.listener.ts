import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { RoutePaths } from '@core/routing/route-paths.model';
import { INTERACTION_TAB_QUERY_KEY, isRecentTab } from '@data/interactions/interactions-tab.model';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import { isClientConversation } from '../calls/call-rules.model';
import { firstCallChanged } from '../calls/call-stream.model';
import { WebphoneCallQuery } from '../calls/webphone-call.query';
import { EMPTY, filter, map, switchMap } from 'rxjs';

const agentWorkplace = `/${RoutePaths.agentWorkplace}`;
const workplaces = [agentWorkplace, `/${RoutePaths.supervisorWorkplace}`];

/** Opens the client's interaction when the user begins to talk with them. */
@Service()
export class CallRedirectionListener {
  private readonly router = inject(Router);
  private readonly interactionsQuery = inject(InteractionsQuery);
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly destroyRef = inject(DestroyRef);

  init(): void {
    const calls$ = this.webphoneCallQuery.selectAll({ filterBy: isClientConversation });
    const { selectedTab$ } = this.interactionsQuery;
    // Starts again on each page and tab, so that a call that was there before doesn't send the user back.
    this.router.events
      .pipe(
        filter((event) => event instanceof NavigationEnd),
        map(({ urlAfterRedirects }) =>
          workplaces.find((path) => urlAfterRedirects.startsWith(path)),
        ),
        switchMap((workplace) => {
          if (!workplace) return EMPTY;
          return selectedTab$.pipe(
            map((tab) => workplace === agentWorkplace && isRecentTab(tab)),
            switchMap((isThere) => (isThere ? EMPTY : calls$.pipe(firstCallChanged()))),
          );
        }),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(() => {
        const queryParams = { [INTERACTION_TAB_QUERY_KEY]: 'Recent' };
        void this.router.navigate([RoutePaths.agentWorkplace], { queryParams });
      });
  }
}
