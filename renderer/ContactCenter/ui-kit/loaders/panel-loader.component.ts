/*
 * Shows a medium inline loader beside a message and, if enabled, a Cancel button. It stops nothing
 * itself: a click only emits `canceled`, and the parent has to end the work and remove the panel.
 */
import { booleanAttribute, Component, input, output } from '@angular/core';
import { InlineLoaderMediumComponent } from './inline-loader.component';

/**
 * The loader's colour is set on the host, because custom properties are inherited by child
 * components despite their encapsulated styles.
 */
@Component({
  selector: 'app-panel-loader',
  imports: [InlineLoaderMediumComponent],
  template: `
    <app-inline-loader-m />
    <p>{{ message() }}</p>
    @if (enableCancel()) {
      <button type="button" class="secondary dark" (click)="canceled.emit()">Cancel</button>
    }
  `,
  styles: `
    :host {
      --inline-loader-color: var(--color-primary-100);

      display: flex;
      align-items: center;
      justify-content: center;
      gap: var(--panel-loader-gap, 16px);
      min-height: 56px;
      padding: 8px 16px;
      color: var(--color-primary-100);
      background: var(--color-secondary-100);
      font: var(--text-body);
    }
  `,
})
export class PanelLoaderComponent {
  readonly message = input.required<string>();
  readonly enableCancel = input(false, { transform: booleanAttribute });
  readonly canceled = output();
}
