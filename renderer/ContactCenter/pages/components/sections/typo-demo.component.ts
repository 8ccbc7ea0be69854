/*
 * Shows the heading levels, a group header, a paragraph and two links as plain static markup, with
 * equal bottom margins and a limited line length, so that the shared text styles can be compared
 * at a glance.
 */
import { Component } from '@angular/core';

@Component({
  selector: 'app-typo-demo',
  template: `
    <h1>Header 1</h1>
    <h2>Header 2</h2>
    <h3>Header 3</h3>
    <h4>Header 4</h4>
    <h5>Header 5</h5>
    <h5 class="group-header">Business Numbers</h5>
    <p>
      Lorem ipsum dolor sit amet, consectetur adipiscing elit. Integer vitae sapien id nibh luctus
      tempor. Praesent eget ligula in arcu vehicula dapibus.
    </p>
    <p><a href="mailto:nora.lindt@example.com">nora.lindt@example.com</a></p>
    <p><a class="accent" href="mailto:nora.lindt@example.com">nora.lindt@example.com</a></p>
  `,
  styles: `
    :host > * {
      margin: 0 0 8px;
    }
    p {
      max-width: 72ch;
    }
  `,
})
export class TypoDemoComponent {}
