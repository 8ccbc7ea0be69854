/*
 * Draws a colour swatch with its name for each entry of ThemeColor, in a grid that fits as many
 * 104px columns as the width allows.
 */
import { Component } from '@angular/core';
import { ThemeColor } from '@ui-kit/theme/theme-constants.model';

/**
 * Built once when the module loads. The name serves as track key because object keys are unique,
 * while two names could hold the same colour.
 */
const colors = Object.entries(ThemeColor).map(([name, value]) => ({ name, value }));

@Component({
  selector: 'app-palette-demo',
  template: `
    <h2>Palette</h2>
    <div class="demo-panel light">
      @for (color of colors; track color.name) {
        <figure>
          <span [style.background]="color.value"></span>
          <figcaption>{{ color.name }}</figcaption>
        </figure>
      }
    </div>
  `,
  styles: `
    .demo-panel {
      display: grid;
      grid-template-columns: repeat(auto-fill, 104px);
    }
    span {
      display: block;
      height: 32px;
      border-radius: 4px;
      box-shadow: inset 0 0 0 1px var(--border);
    }
    figcaption {
      font: var(--text-small);
    }
  `,
})
export class PaletteDemoComponent {
  protected readonly colors = colors;
}
