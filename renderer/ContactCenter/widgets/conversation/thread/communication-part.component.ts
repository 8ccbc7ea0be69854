import { Component, input } from '@angular/core';
import { CommunicationItemComponent } from '../item/communication-item.component';
import { DateItemComponent } from '../item/date-item.component';
import type { CommunicationPart } from './communication-days.model';

/** Of an item with its gap, as long as it has not been drawn. */
const ITEM_HEIGHT_PX = 88;

/** Some items of one day. A change in another part costs this one nothing. */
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
    /* Each element that the browser may skip costs time in every frame, so it skips them by parts. */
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
