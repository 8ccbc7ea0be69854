/*
 * Renders one search result as a button with the name and the addresses that match the search. The
 * computed values derive from the result and the search string, so they follow a change of either
 * input. The rendered lines have to agree with getResultHeight, which predicts the height of the
 * row from the same findAddresses call.
 */
import { booleanAttribute, Component, computed, input, output } from '@angular/core';
import { PhonePipe } from '@core/utils/pipes/phone.pipe';
import { getInteractionDisplayName } from '@data/interactions/interaction-rules.model';
import type { Interaction } from '@data/interactions/interaction.model';
import { UserIconComponent } from '@data/people/user-icon.component';
import { SearchHighlightDirective } from '@ui-kit/search/search-highlight.directive';
import { findAddresses, toSearchPhone, toSearchText } from './contacts-search.model';

/** A search result, with the matching text highlighted. */
@Component({
  selector: 'app-contacts-search-item',
  imports: [PhonePipe, SearchHighlightDirective, UserIconComponent],
  template: `
    <button type="button" [attr.aria-current]="isSelected()" (click)="select()">
      <app-user-icon [name]="name()" [imageUrl]="searchItem().avatar" />
      <span class="content">
        <span
          class="name"
          appSearchHighlightSubstr
          [appSearchHighlight]="searchText()"
          [appSearchHighlightText]="name()"
        ></span>
        @if (addresses(); as found) {
          @if (found.phones.length || found.emails.length) {
            <span class="addresses">
              @for (phone of found.phones; track $index) {
                <span
                  appSearchHighlightSubstr
                  [appSearchHighlight]="searchPhone()"
                  [appSearchHighlightText]="phone | phone"
                ></span>
              }
              @if (found.hasMorePhones) {
                <span>...</span>
              }
              @for (email of found.emails; track $index) {
                <span
                  appSearchHighlightSubstr
                  [class.apart]="$first && found.phones.length"
                  [appSearchHighlight]="searchText()"
                  [appSearchHighlightText]="email"
                ></span>
              }
            </span>
          }
        }
      </span>
    </button>
  `,
  styles: `
    button {
      display: flex;
      gap: var(--space-m);
      align-items: center;
      width: 100%;
      min-height: 64px;
      padding: var(--space-s) var(--space-m);
      border-radius: var(--radius-m);
      text-align: left;

      &:hover {
        background: var(--tint-hover);
      }
      &[aria-current='true'] {
        background: var(--tint-selected);
      }
      &:focus-visible {
        outline-offset: -2px;
      }
    }
    .content,
    .addresses {
      display: flex;
      flex: 1;
      flex-direction: column;
      min-width: 0;
    }
    .content span {
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    .name {
      font: var(--text-body-strong);
    }
    .addresses {
      color: var(--text-muted);
      font: var(--text-body);
    }
    .apart {
      margin-top: var(--space-xs);
    }
  `,
})
export class ContactsSearchItemComponent {
  readonly searchItem = input.required<Interaction>();
  /**
   * The text as it was searched, neither trimmed nor lowercased. The computed values below prepare
   * it in different ways for names and for phone numbers.
   */
  readonly searchString = input.required<string>();
  readonly isSelected = input(false, { transform: booleanAttribute });
  readonly selectContact = output();

  protected readonly name = computed(() => getInteractionDisplayName(this.searchItem()));
  /**
   * Gives "ann" for " Ann ". Used for the name and for the e-mail addresses.
   */
  protected readonly searchText = computed(() => toSearchText(this.searchString()));
  /**
   * Null if the text contains a letter from a to z, as in "555 ann", or has no digits.
   * findAddresses then finds no phone numbers either, so no phone line is rendered with a null
   * highlight.
   */
  protected readonly searchPhone = computed(() => toSearchPhone(this.searchString()));
  /**
   * Holds at most three phone numbers and three e-mail addresses. Four matching numbers give three
   * lines and a "..." line, while further e-mail addresses are left out without such a line.
   */
  protected readonly addresses = computed(() =>
    findAddresses(this.searchItem(), this.searchString()),
  );

  /**
   * A click on the result that is already selected emits nothing.
   */
  protected select(): void {
    if (!this.isSelected()) this.selectContact.emit();
  }
}
