/*
 * Defines icon components that share one template and one base class. What differs is `drawing`,
 * which comes either from `byType`, with a drawing for each named type, or from a signal with one
 * fixed drawing. The triangle can also be rotated.
 */
import { Component, input, signal } from '@angular/core';
import { IconBaseDirective, iconTemplate } from '@ui-kit/icons/icon-base.directive';
import * as drawings from './drawings.model';

/** A triangle that shows a column's sort direction. It points up unless it is rotated. */
@Component({
  selector: 'app-icon-triangle',
  template: iconTemplate,
  host: { '[style.rotate.deg]': 'rotation()' },
})
export class IconTriangleComponent extends IconBaseDirective {
  /**
   * In degrees, clockwise: 90 points the triangle to the right and 180 points it down. The host
   * binding rotates the whole element, so one drawing is enough for all directions.
   */
  readonly rotation = input<0 | 90 | 180 | 270>(0);

  protected readonly drawing = this.byType({ linear: drawings.triangle });
}

@Component({ selector: 'app-icon-arrow-right', template: iconTemplate })
export class IconArrowRightComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({ linear: drawings.arrowRight });
}

@Component({ selector: 'app-icon-merge-right', template: iconTemplate })
export class IconMergeRightComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.mergeRight);
}

@Component({ selector: 'app-icon-moon', template: iconTemplate })
export class IconMoonComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.moon);
}

@Component({ selector: 'app-icon-call', template: iconTemplate })
export class IconCallComponent extends IconBaseDirective {
  /**
   * Needs two drawings, because the filled one has its own shapes.
   */
  protected readonly drawing = this.byType({
    linear: drawings.call,
    filled: drawings.callFilled,
  });
}

@Component({ selector: 'app-icon-expand', template: iconTemplate })
export class IconExpandComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.expand);
}

@Component({ selector: 'app-icon-contract', template: iconTemplate })
export class IconContractComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.contract);
}
