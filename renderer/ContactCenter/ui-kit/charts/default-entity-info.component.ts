/*
 * Fills the details popup with plain text: it looks up the key of the bar in each chart of the
 * board and prints the values found.
 */
import { Component, computed } from '@angular/core';
import { ChartEntityInfoDirective } from './chart-info.directive';

/** Shows the values of a bar as JSON. */
@Component({
  selector: 'app-default-entity-info',
  template: `
    <p>Entity: {{ entityId() }}</p>
    <p>{{ values() }}</p>
    <p><i>You can add some info here...</i></p>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      gap: 8px;
      max-width: 320px;
      padding: 12px;
      overflow-wrap: anywhere;
    }
  `,
})
export class DefaultEntityInfoComponent extends ChartEntityInfoDirective {
  /**
   * Charts without this key are left out, while a value of 0 is kept. Matches from several charts
   * are separated by commas.
   */
  protected readonly values = computed(() =>
    this.data()
      .self.map((chart) => chart.get(this.entityId()))
      .filter((values) => values !== undefined)
      .map((values) => JSON.stringify(values))
      .join(', '),
  );
}
