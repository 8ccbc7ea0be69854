import { Component, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { AccessControlService } from '@core/access-control/access-control.service';
import { AnalyticsScreenName } from '@core/analytics/analytics-names.model';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import {
  INTERACTION_TAB_QUERY_KEY,
  parseInteractionsTab,
} from '@data/interactions/interactions-tab.model';
import { InteractionsService } from '@data/interactions/interactions.service';
import { NEW_MESSAGE_FRAGMENT } from '@core/routing/route-paths.model';
import { filterDefined } from '@core/utils/stream-operators.model';
import type { WebphoneItemSize } from '@webphone/panel/ui-state/webphone-ui-state.store';
import { WebphoneComponent } from '@webphone/panel/webphone.component';
import { filter, map } from 'rxjs';
import { CommunicationThreadComponent } from './communication-thread/communication-thread.component';
import { ContactsListComponent } from './contacts-list/contacts-list.component';

/** Where agents spend their day: whom they talk to, what was said, and the contact above the softphone. */
@Component({
  selector: 'app-agent-workplace-page',
  imports: [CommunicationThreadComponent, ContactsListComponent, WebphoneComponent],
  templateUrl: './agent-workplace-page.component.html',
  styleUrl: './agent-workplace-page.component.scss',
})
export class AgentWorkplacePageComponent {
  private readonly interactionsService = inject(InteractionsService);
  private readonly activatedRoute = inject(ActivatedRoute);
  private readonly router = inject(Router);

  protected readonly isSupervisor = inject(AccessControlService).isAllowed(
    'view',
    'contactcenter:supervisor',
  );
  protected readonly webphoneState = signal<WebphoneItemSize>('small');

  constructor() {
    inject(AnalyticsScreen).value = AnalyticsScreenName.AWS;
    inject(AnalyticsService).sendPageView(AnalyticsScreenName.AWS);
    this.activatedRoute.queryParamMap
      .pipe(
        map((params) => params.get(INTERACTION_TAB_QUERY_KEY)),
        filterDefined(),
        takeUntilDestroyed(),
      )
      .subscribe((text) => this.openTab(text));
    this.activatedRoute.fragment
      .pipe(
        filter((fragment) => fragment === NEW_MESSAGE_FRAGMENT),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.openNewMessage());
  }

  protected changeWebphoneState(state: WebphoneItemSize): void {
    this.webphoneState.set(state);
  }

  /** A link opens its tab once: the address forgets it, so that a reload does not. */
  private openTab(text: string): void {
    const tab = parseInteractionsTab(text);
    if (tab) void this.interactionsService.setActiveTab(tab);
    void this.router.navigate([], {
      relativeTo: this.activatedRoute,
      queryParams: { [INTERACTION_TAB_QUERY_KEY]: null },
      queryParamsHandling: 'merge',
      replaceUrl: true,
    });
  }

  private openNewMessage(): void {
    void this.interactionsService.newMessage();
    void this.router.navigate([], {
      relativeTo: this.activatedRoute,
      queryParamsHandling: 'preserve',
      replaceUrl: true,
    });
  }
}
