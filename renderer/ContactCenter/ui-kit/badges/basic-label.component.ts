import { Component } from '@angular/core';

/** An outlined label. Mark its icon with the attribute `icon` and its text with the attribute `text`. */
@Component({
  selector: 'app-basic-label',
  template: `<span class="icon"><ng-content select="[icon]" /></span
    ><span><ng-content select="[text]" /></span>`,
  styles: `
    :host {
      display: inline-flex;
      align-items: center;
      gap: 4px;
      height: 16px;
      padding: 0 3px;
      border: 1px solid var(--border-strong);
      border-radius: var(--radius-s);
      font: var(--text-small);
    }
    .icon {
      width: 12px;
      height: 12px;
    }
    span:empty {
      display: none;
    }
  `,
})
export class BasicLabelComponent {}
