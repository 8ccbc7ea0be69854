/*
 * Defines two icons on one shared template: each class passes its single linear drawing to the
 * inherited `byType` and keeps the result in `drawing`.
 */
import { Component } from '@angular/core';
import { IconBaseDirective, iconTemplate } from '@ui-kit/icons/icon-base.directive';
import * as drawings from './drawings.model';

@Component({ selector: 'app-icon-ear', template: iconTemplate })
export class IconEarComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({ linear: drawings.ear });
}

@Component({ selector: 'app-icon-bar-graph', template: iconTemplate })
export class IconBarGraphComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({ linear: drawings.barGraph });
}
