import { Component, input } from '@angular/core';
import { CommunicationItemComponent } from '../item/communication-item.component';
import { DateItemComponent } from '../item/date-item.component';
import type { CommunicationPart } from './communication-days.model';

/**
 * The estimated height of an item with its gap. Only used until the browser has rendered the item.
 */
const ITEM_HEIGHT_PX = 88;

/**
 * Shows up to 50 items of the thread. When an item changes, only the part that contains it is
 * rendered again, not the whole thread.
 */
@Component({
  selector: 'app-communication-part',
  imports: [CommunicationItemComponent, DateItemComponent],
  template: `
    @if (part().dayStart; as dayStart) {
      <app-date-item [date]="dayStart" />
    }
    @for (item of part().items; track item.requestGuid) {
      <app-communication-item
        [id]="item.requestGuid"
        [class.blink]="item.requestGuid === selectedRequestGuid()"
        [request]="item"
      />
    }
  `,
  styles: `
    /* Lets the browser skip the layout of parts that are scrolled out of view. */
    :host {
      display: flex;
      flex-direction: column;
      gap: var(--space-s);
      content-visibility: auto;
    }
  `,
  host: {
    '[style.contain-intrinsic-block-size]': `'auto ' + part().items.length * itemHeightPx + 'px'`,
  },
})
export class CommunicationPartComponent {
  readonly part = input.required<CommunicationPart>();
  readonly selectedRequestGuid = input<string | null>(null);

  protected readonly itemHeightPx = ITEM_HEIGHT_PX;
}
