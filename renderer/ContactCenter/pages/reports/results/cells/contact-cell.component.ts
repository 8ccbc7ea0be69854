/*
 * Finds the contact for a phone number in the interactions store and passes it to
 * `ContactCellViewComponent`, which does the rendering. Both selectors follow the store, so a
 * contact that arrives later replaces the skeleton or the bare number. When the view emits
 * `openClicked`, the contact's id is put into the address of a new window.
 */
import { booleanAttribute, Component, inject, input } from '@angular/core';
import { WINDOW } from '@core/platform/window';
import { RoutePaths } from '@core/routing/route-paths.model';
import {
  INTERACTION_ID_QUERY_KEY,
  INTERACTION_TAB_QUERY_KEY,
} from '@data/interactions/interactions-tab.model';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import { ContactCellViewComponent } from './contact-cell-view.component';

/** Shows the contact for a phone number. A button opens the contact in the agent workplace. */
@Component({
  selector: 'app-contact-cell',
  imports: [ContactCellViewComponent],
  template: `
    @if (phone(); as phone) {
      <app-contact-cell-view
        [phone]="phone"
        [contact]="contact()"
        [wide]="wide()"
        [loading]="isLoading()"
        [search]="search()"
        (openClicked)="openContact(contact()?.id)"
      />
    }
  `,
  styles: `
    :host {
      display: block;
      min-width: 0;
      width: 100%;
    }
  `,
})
export class ContactCellComponent {
  /**
   * Nothing is rendered if this is undefined or empty.
   */
  readonly phone = input.required<string | undefined>();
  readonly wide = input(false, { transform: booleanAttribute });
  readonly search = input('');

  private readonly interactionsQuery = inject(InteractionsQuery);
  private readonly window = inject(WINDOW);

  /**
   * If several contacts share the number, the first one is shown. If there is none, the result is
   * undefined and the view falls back to the number.
   */
  protected readonly contact = this.interactionsQuery.selectSignal(
    (interactions) => interactions.getAllByPhone(this.phone() ?? '')[0],
  );
  /**
   * A single running load is enough, because the contact may be in the part that hasn't arrived
   * yet.
   */
  protected readonly isLoading = this.interactionsQuery.selectSignal((interactions) =>
    Object.values(interactions.getValue().loadingState).some(Boolean),
  );

  /** Opens the contact in a new window or, from the desktop client, in the user's browser. */
  protected openContact(id: string | undefined): void {
    if (!id) return;
    const query = new URLSearchParams({
      [INTERACTION_TAB_QUERY_KEY]: 'Clients',
      [INTERACTION_ID_QUERY_KEY]: id,
    });
    // Resolves the path against the document's base URI, so a base element in the page is
    // respected. `URLSearchParams` has already escaped the id.
    const address = new URL(`${RoutePaths.agentWorkplace}?${query}`, this.window.document.baseURI);
    // With `noopener`, the new window gets no reference to this one, and `open` returns null even
    // on success.
    this.window.open(address, '_blank', 'noopener');
  }
}
