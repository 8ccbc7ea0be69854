import { Component, input } from '@angular/core';
import { ToArrayPipe } from '@ui-kit/pipes/to-array.pipe';

/** Stands for an item while the history loads. */
@Component({
  selector: 'app-communication-item-skeleton',
  imports: [ToArrayPipe],
  template: `
    @for (bar of count() | toArray; track bar) {
      <span class="skeleton-animation__light"></span>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      gap: 0.5rem;
      align-items: end;
    }
    :host(.inbound) {
      align-items: start;
    }
    span {
      width: 80%;
      height: 1.5rem;
    }
  `,
  host: { '[class.inbound]': 'inbound()' },
})
export class CommunicationItemSkeletonComponent {
  readonly inbound = input(false);
  readonly count = input(1);
}
