/*
 * Flattens the groups in the item state into entries and derives their heights and positions, so
 * that the row window can work with pixel offsets instead of measuring rows. The list itself is
 * filled from outside: the service created with this component writes the groups to the item, and
 * the signals here follow. Typing a number moves the list back to the top.
 */
import { SlicePipe } from '@angular/common';
import { afterRenderEffect, Component, computed, inject, viewChild } from '@angular/core';
import { SupervisorRoleComponent } from '@data/people/supervisor-role.component';
import { ArrowKeysDirective } from '@ui-kit/directives/arrow-keys.directive';
import { RowWindowDirective } from '@ui-kit/scroll/row-window.directive';
import { addHeights } from '@ui-kit/scroll/row-window.model';
import { ScrollableContainerComponent } from '@ui-kit/scroll/scrollable-container.component';
import { WebphoneItemQuery } from '../item-state/webphone-item.query';
import { getEntryHeight, getEntryKey, toEntries } from './contact-list.model';
import { WebphoneContactScreenItemComponent } from './webphone-contact-screen-item.component';
import { WebphoneContactScreenNumbersService } from './webphone-contact-screen-numbers.service';

/** Lists the people whom the user can call, or the people in the current conference. */
@Component({
  selector: 'app-webphone-contact-screen',
  imports: [
    ArrowKeysDirective,
    RowWindowDirective,
    ScrollableContainerComponent,
    SlicePipe,
    SupervisorRoleComponent,
    WebphoneContactScreenItemComponent,
  ],
  templateUrl: './webphone-contact-screen.component.html',
  styleUrl: './webphone-contact-screen.component.scss',
  providers: [WebphoneContactScreenNumbersService],
})
export class WebphoneContactScreenComponent {
  private readonly item = inject(WebphoneItemQuery).item;
  private readonly rowWindow = viewChild.required(RowWindowDirective);

  private readonly groups = computed(() => this.item().contactScreenItems);
  private readonly searchedNumber = computed(() => this.item().phoneNumber);
  protected readonly entries = computed(() => toEntries(this.groups()));
  /**
   * Two people with an untitled divider between them give 64, 17 and 64, so their bottom edges are
   * at 64, 81 and 145.
   */
  protected readonly heights = computed(() => this.entries().map(getEntryHeight));
  /** The bottom edge of each entry, in px from the top of the list. */
  protected readonly ends = computed(() => addHeights(this.heights()));
  protected readonly getEntryKey = getEntryKey;

  constructor() {
    inject(WebphoneContactScreenNumbersService); // This service fills the list
    // Reading the number is what makes the effect run again when it changes; its value isn't
    // needed. The effect runs after rendering, when the required view child exists.
    afterRenderEffect(() => {
      this.searchedNumber();
      this.rowWindow().scrollToTop();
    });
  }
}
