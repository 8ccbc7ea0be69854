import { Directive, input } from '@angular/core';
import type { ChartBoardData } from './chart-data.model';

/** The base class of components that show the details of a bar in a popup. */
@Directive()
export abstract class ChartEntityInfoDirective {
  readonly entityId = input.required<string>();
  readonly data = input.required<ChartBoardData>();
}
