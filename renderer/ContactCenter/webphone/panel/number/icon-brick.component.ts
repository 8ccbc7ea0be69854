import { Component } from '@angular/core';
import { IconBaseDirective, iconTemplate } from '@ui-kit/icons/icon-base.directive';
import * as drawings from './drawings.model';

/** Marks a number that must not be called again. */
@Component({ selector: 'app-icon-brick', template: iconTemplate })
export class IconBrickComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({ filled: drawings.brickFilled });
}
