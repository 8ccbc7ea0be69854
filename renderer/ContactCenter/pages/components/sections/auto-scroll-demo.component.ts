import { Component } from '@angular/core';
import { AutoScrollDirective } from '@ui-kit/directives/auto-scroll.directive';
import { Subject } from 'rxjs';

@Component({
  selector: 'app-auto-scroll-demo',
  imports: [AutoScrollDirective],
  template: `
    <h2>List that opens at its chosen entry</h2>
    <div class="demo-panel light">
      <ul tabindex="0">
        @for (zone of zones; track zone) {
          <li
            [class.chosen]="zone === chosen"
            [appAutoScroll]="zone === chosen"
            [scrollToElement]="opened"
            [scrollDifferent]="15"
          >
            {{ zone }}
          </li>
        }
      </ul>
      <button type="button" class="secondary" (click)="opened.next()">Open again</button>
    </div>
  `,
  styles: `
    ul {
      position: relative;
      width: 240px;
      height: 120px;
      overflow-y: auto;
    }
    li {
      padding: 4px 8px;
    }
    .chosen {
      background: var(--tint-selected);
    }
  `,
})
export class AutoScrollDemoComponent {
  protected readonly opened = new Subject<void>();
  protected readonly zones = Array.from({ length: 25 }, (_, index) => `UTC ${index - 12}`);
  protected readonly chosen = 'UTC 1';
}
