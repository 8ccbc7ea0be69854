/*
 * Shows two scrollable containers with the same text, one with default settings and one with the
 * inner option.
 */
import { Component } from '@angular/core';
import { ScrollableContainerComponent } from '@ui-kit/scroll/scrollable-container.component';

const paragraph =
  'Lorem ipsum dolor sit amet, consectetur adipiscing elit. Integer vitae sapien id nibh luctus ' +
  'tempor. Praesent eget ligula in arcu vehicula dapibus, nec feugiat magna.';

/**
 * The fixed height makes the text overflow; without it the containers would grow with their
 * content and have nothing to scroll.
 */
@Component({
  selector: 'app-scroll-demo',
  imports: [ScrollableContainerComponent],
  template: `
    <h2>Scroll</h2>
    <h3>Scrollable container</h3>
    <div class="row">
      <app-scrollable-container>
        <h4>Default scroll</h4>
        @for (text of paragraphs; track $index) {
          <p>{{ text }}</p>
        }
      </app-scrollable-container>
      <app-scrollable-container inner>
        <h4>Inner scroll</h4>
        @for (text of paragraphs; track $index) {
          <p>{{ text }}</p>
        }
      </app-scrollable-container>
    </div>
  `,
  styles: `
    .row {
      display: flex;
      flex-wrap: wrap;
      gap: 16px;
    }
    app-scrollable-container {
      width: 320px;
      height: 400px;
      padding: 24px;
      border-radius: 8px;
      background: var(--surface-sunken);
    }
    h4 {
      margin-bottom: 8px;
    }
    p {
      margin-bottom: 16px;
    }
  `,
})
export class ScrollDemoComponent {
  /**
   * All five entries are the same string, so the loops track by $index; tracking by the text would
   * produce duplicate keys.
   */
  protected readonly paragraphs = Array.from({ length: 5 }, () => paragraph);
}
