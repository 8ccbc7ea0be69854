import { Component, input } from '@angular/core';

/** A notice shown instead of the contact list, for example to explain why calls aren't possible. */
@Component({
  selector: 'app-webphone-display-info',
  template: `
    <h2>{{ header() }}</h2>
    <p><ng-content /></p>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      gap: 8px;
      max-width: 366px;
      margin-inline: auto;
      text-align: center;
      text-wrap: balance;
    }
    h2 {
      font: var(--heading-2);
      font-weight: 600;
    }
    p {
      font-style: italic;
    }
  `,
})
export class WebphoneDisplayInfoComponent {
  readonly header = input<string | null>();
}
