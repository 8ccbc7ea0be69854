/*
 * Draws a placeholder made of a round avatar and a column of bars. By default the row is reversed,
 * with the avatar on the right, like an outgoing item. The host is hidden from assistive
 * technology, because the shapes carry no content.
 */
import { Component, input } from '@angular/core';
import { ToArrayPipe } from '@ui-kit/pipes/to-array.pipe';

@Component({
  selector: 'app-communication-item-skeleton',
  imports: [ToArrayPipe],
  template: `
    <span class="avatar skeleton-animation__light"></span>
    <div>
      @for (bar of count() | toArray; track bar) {
        <span class="bar skeleton-animation__light"></span>
      }
    </div>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: row-reverse;
      gap: var(--space-m);
      padding: var(--space-s);
    }
    :host(.inbound) {
      flex-direction: row;
    }
    div {
      display: flex;
      flex: 1;
      flex-direction: column;
      gap: var(--space-s);
      align-items: flex-end;
    }
    :host(.inbound) div {
      align-items: flex-start;
    }
    .avatar {
      flex-shrink: 0;
      width: 48px;
      height: 48px;
      border-radius: 50%;
    }
    .bar {
      width: 80%;
      height: 24px;
    }
  `,
  host: { '[class.inbound]': 'inbound()', 'aria-hidden': 'true' },
})
export class CommunicationItemSkeletonComponent {
  /**
   * When true, puts the avatar on the left and aligns the bars with it.
   */
  readonly inbound = input(false);
  /**
   * The number of bars stacked beside the avatar.
   */
  readonly count = input(1);
}
