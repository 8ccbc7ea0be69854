/*
 * Shows a fixed message with a button that asks the parent to load again. It keeps no state, so
 * the parent decides when it appears and disappears.
 */
import { Component, output } from '@angular/core';

/** Shown instead of data that could not be loaded. */
@Component({
  selector: 'app-load-failure',
  template: `
    Cannot load data.
    <button type="button" class="secondary" (click)="retry.emit()">Try again</button>
  `,
  styles: `
    :host {
      display: flex;
      flex: 1;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      gap: var(--space-m);
      min-height: 96px;
    }
  `,
  host: { role: 'alert' },
})
export class LoadFailureComponent {
  readonly retry = output();
}
