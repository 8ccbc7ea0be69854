/*
 * Draws a placeholder row, a round avatar beside a stack of bars, for use while the real rows
 * load.
 */
import { Component, input } from '@angular/core';
import { ToArrayPipe } from '@ui-kit/pipes/to-array.pipe';

/**
 * With the default two bars, the stack is 16 + 8 + 16 = 40px high, so the 48px avatar sets the
 * height of the row. Three bars take 64px and make the row taller.
 */
@Component({
  selector: 'app-contacts-list-item-skeleton',
  imports: [ToArrayPipe],
  template: `
    <i class="avatar skeleton-animation__light"></i>
    <span class="bars">
      @for (bar of count() | toArray; track bar) {
        <i class="skeleton-animation__light"></i>
      }
    </span>
  `,
  styles: `
    :host {
      display: flex;
      gap: var(--space-m);
      align-items: center;
      padding: var(--space-s) var(--space-m);

      @media (max-width: 1100px) {
        gap: var(--space-s);
        padding-inline: 6px;
      }
    }
    .avatar {
      flex-shrink: 0;
      width: 48px;
      height: 48px;
      border-radius: 50%;
    }
    .bars {
      display: flex;
      flex: 1;
      flex-direction: column;
      gap: 8px;

      i {
        height: 16px;
      }
    }
  `,
})
export class ContactsListItemSkeletonComponent {
  /** The number of text lines in the row. */
  readonly count = input(2);
}
