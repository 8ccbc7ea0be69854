/*
 * Shows the basic label with an icon and text together, with text alone and with an icon alone,
 * the last using two different icons. The bare icon and text attributes mark the projected
 * elements, and nothing is bound to state.
 */
import { Component } from '@angular/core';
import { BasicLabelComponent } from '@ui-kit/badges/basic-label.component';
import { IconPencilComponent, IconPlusComponent } from '@ui-kit/icons/icons.component';

@Component({
  selector: 'app-labels-demo',
  imports: [BasicLabelComponent, IconPencilComponent, IconPlusComponent],
  template: `
    <h2>Labels Demo</h2>
    <div class="demo-panel light">
      <app-basic-label
        ><app-icon-pencil icon type="filled" /><span text>Unfinished</span></app-basic-label
      >
      <app-basic-label><span text>Some text</span></app-basic-label>
      <app-basic-label><app-icon-pencil icon type="filled" /></app-basic-label>
      <app-basic-label><app-icon-plus icon size="small" /></app-basic-label>
    </div>
  `,
})
export class LabelsDemoComponent {}
