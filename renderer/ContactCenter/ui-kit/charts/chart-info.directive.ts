import { Directive, input } from '@angular/core';
import type { ChartBoardData } from './chart-data.model';

/** The base of what a popup shows about a bar. */
@Directive()
export abstract class ChartEntityInfoDirective {
  readonly entityId = input.required<string>();
  readonly data = input.required<ChartBoardData>();
}
