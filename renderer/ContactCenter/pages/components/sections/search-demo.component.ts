/*
 * Supplies sample data and view state for trying out search: a query, a highlighted term, result
 * strings and texts with links. The writable signals hold what can change on the page, while the
 * arrays and the comment text stay fixed. `message` is computed from the private `messageIndex`,
 * so a call to `changeMessage` is enough to replace the displayed sentence.
 */
import { Component, computed, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { SearchHighlightDirective } from '@ui-kit/search/search-highlight.directive';
import { SearchInputComponent } from '@ui-kit/search/search-input.component';
import { TextLinksComponent } from '@ui-kit/text-links/text-links.component';

const messages = [
  'Thanks for calling, the technician comes on Thursday between nine and eleven',
  'Please send the invoice for March to our new office in Green Valley',
];

@Component({
  selector: 'app-search-demo',
  imports: [FormsModule, SearchHighlightDirective, SearchInputComponent, TextLinksComponent],
  templateUrl: './search-demo.component.html',
  styles: `
    app-search-input {
      width: 260px;
    }
    .results {
      display: grid;
      gap: 4px;
    }
    .line {
      width: 240px;
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
  `,
})
export class SearchDemoComponent {
  protected readonly themes = ['light', 'dark'] as const;
  protected readonly query = signal('en');
  protected readonly term = signal('');
  /**
   * The last entry contains `&`, `<` and `>`, so it shows how text with HTML characters comes out.
   */
  protected readonly results = ['Green Valley', '+1 555 010 0100', 'R&D <Denver>'];
  private readonly messageIndex = signal(0);
  protected readonly message = computed(() => messages[this.messageIndex()]);
  protected readonly comment =
    'Prefers e-mail. Orders: https://shop.example/orders?customer=10442&sort=date&year=2026, last visit noted at https://crm.example/v/7 by Ann.';

  protected changeMessage(): void {
    // The remainder wraps the index: with two messages it runs 0, 1, 0, so the lookup in `message`
    // stays inside the array.
    this.messageIndex.update((index) => (index + 1) % messages.length);
  }
}
