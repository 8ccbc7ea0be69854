/*
 * Draws a name with its icon beside or above it, and cuts the name off with an ellipsis when space
 * is short. The icon is a component type that is created at run time with the inputs from the
 * model.
 */
import { NgComponentOutlet } from '@angular/common';
import { Component, input } from '@angular/core';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import type { ChartAxisEntity } from './chart-data.model';

/** The label of a chart bar, with an optional icon. */
@Component({
  selector: 'app-axis-item',
  imports: [CutTextDirective, NgComponentOutlet],
  template: `
    @if (model(); as model) {
      @if (model.icon; as icon) {
        <ng-container *ngComponentOutlet="icon.component; inputs: icon.inputs" />
      }
      <span appCutText>{{ model.label }}</span>
    }
  `,
  styles: `
    :host {
      display: flex;
      gap: 8px;
      align-items: center;
      max-width: 100%;
      font: var(--text-small);
    }
    :host(.column) {
      flex-direction: column;
    }
    span {
      max-width: 100%;
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
  `,
  host: {
    '[class.column]': `variant() === 'column'`,
    '[style.width.px]': 'model()?.size?.width',
    '[style.height.px]': 'model()?.size?.height',
  },
})
export class AxisItemComponent {
  /**
   * Without a model the element stays empty and gets no fixed size. If the size has only a width
   * or only a height, the styles decide the other.
   */
  readonly model = input<ChartAxisEntity | null>();
  readonly variant = input<'row' | 'column'>('row');
}
