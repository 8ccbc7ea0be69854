import { Component, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { WorkplaceLinksService } from '@data/communications/workplace-links.service';
import { InteractionsService } from '@data/interactions/interactions.service';
import { isIncomingCall } from '@webphone/calls/call-rules.model';
import { WebphoneCallQuery } from '@webphone/calls/webphone-call.query';
import { distinctUntilChanged, filter } from 'rxjs';
import { ContactsSearchComponent } from '../contacts-search/contacts-search.component';
import { SearchStore } from '../contacts-search/search.store';
import { ContactsListMode } from './contacts-list-mode.model';
import { ContactsListTabsComponent } from './contacts-list-tabs.component';

/** The left column: the tabs, or the search in their place. */
@Component({
  selector: 'app-contacts-list',
  imports: [ContactsListTabsComponent, ContactsSearchComponent],
  template: `
    @if (mode() === widgetModeRef.Tabs) {
      <app-contacts-list-tabs (modeChanged)="changeMode($event)" />
    } @else {
      <app-contacts-search (cancelSearch)="changeMode(widgetModeRef.Tabs)" />
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;

      > * {
        flex: 1;
        min-height: 0;
      }
    }
  `,
})
export class ContactsListComponent {
  private readonly interactionsService = inject(InteractionsService);
  private readonly searchStore = inject(SearchStore);

  protected readonly widgetModeRef = ContactsListMode;
  protected readonly mode = signal<ContactsListMode>(ContactsListMode.Tabs);

  constructor() {
    inject(WebphoneCallQuery)
      .selectActive()
      .pipe(
        distinctUntilChanged((before, now) => before?.callid === now?.callid),
        filter((call) => !!call && isIncomingCall(call)),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.changeMode(ContactsListMode.Tabs));
    // A link opens somebody itself, so the one from before the search would only come between.
    inject(WorkplaceLinksService)
      .taken$.pipe(takeUntilDestroyed())
      .subscribe(() => this.mode.set(ContactsListMode.Tabs));
    inject(DestroyRef).onDestroy(() => {
      void this.interactionsService.setActive(null);
      void this.interactionsService.resetActiveTab();
    });
  }

  changeMode(mode: ContactsListMode): void {
    if (mode === this.mode()) return;
    this.mode.set(mode);
    if (mode === ContactsListMode.Tabs) this.onModeChanged();
  }

  /** After the search everything is as it was before. */
  private onModeChanged(): void {
    void this.interactionsService.setActive(this.searchStore.lastInteractionId);
    this.searchStore.setSearchMode(false);
  }
}
