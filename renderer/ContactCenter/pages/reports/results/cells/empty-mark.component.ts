import { Component } from '@angular/core';

/** The dash in cells without a value. */
@Component({
  selector: 'app-empty-mark',
  template: `&#32;―&#32;`,
  styles: `
    :host {
      color: var(--text-disabled);
      font-weight: 600;
    }
  `,
})
export class EmptyMarkComponent {}
