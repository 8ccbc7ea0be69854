/*
 * Chooses between five skeleton rows and a picture with text, depending on the loading input. The
 * texts follow the mode input through a lookup with a fallback, so a tab needs an entry only if
 * its wording differs. The loading class on the host switches the layout as well, from centered
 * content to rows that stretch and fade out towards the bottom.
 */
import { Component, computed, input } from '@angular/core';
import type { InteractionsTab } from '@data/interactions/interactions-tab.model';
import { ContactsListItemSkeletonComponent } from './contacts-list-item-skeleton.component';

type Texts = { picture: string; title: string; description?: string };

/**
 * The fallback for modes that have no entry in textsByTab, including both recents modes.
 */
const recents: Texts = {
  picture: 'drag-n-drop',
  title: 'Recent conversations',
  description:
    "You don't have any conversations yet, but once you do, your calls and messages will appear here",
};
/**
 * Partial, so a missing mode is allowed and the lookup result may be undefined. An entry without a
 * description leaves the paragraph empty, as for Clients.
 */
const textsByTab: Partial<Record<InteractionsTab, Texts>> = {
  Clients: { picture: 'drag-n-drop', title: 'No clients yet' },
  Unanswered: {
    picture: 'fishing-pond',
    title: 'Unanswered conversations',
    description:
      'You don’t have any conversations yet, but once you\u00A0do, your calls and messages will appear here',
  },
};

/** Shown instead of an empty list: loading placeholders, or a message after the list has loaded. */
@Component({
  selector: 'app-contacts-list-empty',
  imports: [ContactsListItemSkeletonComponent],
  template: `
    @if (loading()) {
      @for (row of [1, 2, 3, 4, 5]; track row) {
        <app-contacts-list-item-skeleton />
      }
    } @else {
      <img
        alt=""
        width="290"
        height="179"
        [src]="'assets/images/art/' + texts().picture + '.png'"
      />
      <h3>{{ texts().title }}</h3>
      <p>{{ texts().description }}</p>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex: 1;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      min-height: 0;
      padding: var(--space-l);
      overflow: hidden;
      text-align: center;
    }
    :host(.loading) {
      align-items: stretch;
      justify-content: start;
      padding: 0;
      mask: linear-gradient(black, transparent 340px);
    }
    img {
      max-width: 100%;
      height: auto;
      margin-bottom: var(--space-xl);

      @media (max-height: 750px) {
        display: none;
      }
    }
    h3 {
      font: var(--heading-3);
    }
    p {
      max-width: 320px;
      margin-top: var(--space-s);
      color: var(--text-muted);
      font-style: italic;
    }
  `,
  host: { '[class.loading]': 'loading()' },
})
export class ContactsListEmptyComponent {
  /**
   * True by default, so placeholders appear instead of a claim that the list is empty until the
   * parent says otherwise.
   */
  readonly loading = input(true);
  readonly mode = input<InteractionsTab | null>(null);

  /**
   * A null mode is treated as 'Recent'. That key has no entry, so the result is recents, the same
   * as for 'Colleagues'.
   */
  protected readonly texts = computed(() => textsByTab[this.mode() ?? 'Recent'] ?? recents);
}
