/*
 * Lays out the workplace and turns requests in the address into actions. A query parameter selects
 * a tab and a fragment begins a new message. After acting, each handler navigates to the same
 * route without its trigger; the streams then emit again, but the filters drop the empty value, so
 * nothing runs twice.
 */
import { Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import {
  INTERACTION_TAB_QUERY_KEY,
  parseInteractionsTab,
} from '@data/interactions/interactions-tab.model';
import { InteractionsService } from '@data/interactions/interactions.service';
import { NEW_MESSAGE_FRAGMENT } from '@core/routing/route-paths.model';
import { filterDefined } from '@core/utils/stream-operators.model';
import { WebphoneComponent } from '@webphone/panel/webphone.component';
import { filter, map } from 'rxjs';
import { CommunicationThreadComponent } from './communication-thread/communication-thread.component';
import { ContactsListComponent } from './contacts-list/contacts-list.component';

/** The agent's workplace: whom the user talks to at the left, what was said beside it, and the softphone. */
@Component({
  selector: 'app-agent',
  imports: [CommunicationThreadComponent, ContactsListComponent, WebphoneComponent],
  template: `
    <app-contacts-list class="panel" />
    <app-communication-thread class="panel" />
    <app-webphone />
  `,
  styleUrl: './agent.component.scss',
})
export class AgentComponent {
  private readonly interactionsService = inject(InteractionsService);
  private readonly activatedRoute = inject(ActivatedRoute);
  private readonly router = inject(Router);

  constructor() {
    this.activatedRoute.queryParamMap
      .pipe(
        map((params) => params.get(INTERACTION_TAB_QUERY_KEY)),
        filterDefined(),
        takeUntilDestroyed(),
      )
      .subscribe((text) => this.openTab(text));
    // Once the fragment is gone, following the same link again changes the address and so begins
    // another message.
    this.activatedRoute.fragment
      .pipe(
        filter((fragment) => fragment === NEW_MESSAGE_FRAGMENT),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.openNewMessage());
  }

  /** A link opens its tab once: the address forgets it, so that a reload does not. */
  private openTab(text: string): void {
    const tab = parseInteractionsTab(text);
    // Text that names no tab opens nothing, but the parameter is removed all the same.
    if (tab) void this.interactionsService.setActiveTab(tab);
    // With 'merge', null removes this one parameter and keeps the others. Replacing the history
    // entry means that going back doesn't lead to the address that opens the tab.
    void this.router.navigate([], {
      relativeTo: this.activatedRoute,
      queryParams: { [INTERACTION_TAB_QUERY_KEY]: null },
      queryParamsHandling: 'merge',
      replaceUrl: true,
    });
  }

  private openNewMessage(): void {
    void this.interactionsService.newMessage();
    // Leaving out the fragment drops it from the address, while 'preserve' keeps the query
    // parameters.
    void this.router.navigate([], {
      relativeTo: this.activatedRoute,
      queryParamsHandling: 'preserve',
      replaceUrl: true,
    });
  }
}
