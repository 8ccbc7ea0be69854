/*
 * Shows a dark bar with the brand logo and, if a first name is given, a greeting that is cut off
 * with an ellipsis when it is too long.
 */
import { Component, input } from '@angular/core';
import { rendererEnvironment } from '@core/environment/environment';

@Component({
  selector: 'app-header-simple',
  template: `
    <img src="assets/brand/logo-name.svg" width="160" height="40" [alt]="brand" />
    @if (firstname(); as firstname) {
      <span>Hi, {{ firstname }}!</span>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-shrink: 0;
      align-items: center;
      justify-content: space-between;
      gap: var(--space-l);
      height: 72px;
      padding: 0 var(--app-horizontal-padding);
      background: var(--surface);
    }
    span {
      min-width: 0;
      overflow: hidden;
      font: var(--text-large-strong);
      text-overflow: ellipsis;
      white-space: nowrap;
    }
  `,
  host: { class: 'dark' },
})
export class HeaderSimpleComponent {
  /**
   * Optional: while it is undefined or empty, the template leaves out the greeting.
   */
  readonly firstname = input<string>();
  protected readonly brand = rendererEnvironment.brand;
}
