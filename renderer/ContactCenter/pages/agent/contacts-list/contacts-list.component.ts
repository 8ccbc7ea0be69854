/*
 * Shows either the tabs or the search, and keeps no state of its own about which one. The mode is
 * derived from OpeningService, and events from both children go back to that service through
 * changeMode. The template follows when the service's signal changes, so a search opened or closed
 * elsewhere switches the column too.
 */
import { Component, computed, inject } from '@angular/core';
import { passFocusOn } from '@ui-kit/directives/pass-focus-on';
import { ContactsSearchComponent } from '../contacts-search/contacts-search.component';
import { OpeningService } from '../opening/opening.service';
import { ContactsListMode } from './contacts-list-mode.model';
import { ContactsListTabsComponent } from './contacts-list-tabs.component';

/** The left column, which shows either the tabs or the search. */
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
  host: { '(focusout)': 'moveFocusToTabs($event)' },
})
export class ContactsListComponent {
  private readonly opening = inject(OpeningService);

  protected readonly widgetModeRef = ContactsListMode;
  protected readonly mode = computed(() =>
    this.opening.isSearchOpen() ? ContactsListMode.Search : ContactsListMode.Tabs,
  );

  /**
   * Only asks the service to change; `mode` is never set here. The result of closing is not
   * awaited.
   */
  changeMode(mode: ContactsListMode): void {
    if (mode === ContactsListMode.Search) this.opening.openSearch();
    else void this.opening.closeSearch();
  }

  /** Moves focus to the tabs, because closing the search removes the focused button. */
  protected moveFocusToTabs(event: FocusEvent): void {
    passFocusOn(event, (list) => list.querySelector<HTMLElement>('[role=tablist]'));
  }
}
