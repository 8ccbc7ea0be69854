import { Component } from '@angular/core';
import { GraphDemoComponent } from './graph-demo.component';
import { createStackedData, pieData } from './demo-charts';

@Component({
  selector: 'app-graphs-demo-page',
  imports: [GraphDemoComponent],
  template: `
    <h1 class="screen-reader">Graphs</h1>
    <app-graph-demo heading="Pie Chart Board" variant="pie" [initial]="pie" [height]="320" />
    <app-graph-demo
      heading="Vertical Stacked Bar Chart Board"
      variant="vertical-stacked-bar"
      [initial]="upright"
      [height]="640"
    />
    <app-graph-demo
      heading="Stacked normalized bar"
      variant="stacked-normalized-bar"
      [initial]="normalized"
    />
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      gap: 48px;
      height: 100%;
      padding: 16px;
      overflow-y: auto;
    }
  `,
  host: { class: 'demo-page' },
})
export class GraphsDemoPageComponent {
  protected readonly pie = pieData;
  protected readonly upright = createStackedData({
    count: 16,
    labelWidth: 80,
    widthCalculation: 'dynamic',
  });
  protected readonly normalized = createStackedData({ count: 2, labelWidth: 136 });
}
