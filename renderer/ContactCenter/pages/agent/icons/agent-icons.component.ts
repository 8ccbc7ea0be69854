/*
 * Draws a bell icon by handing `byType` a linear and a filled drawing, with the template and
 * selection logic inherited.
 */
import { Component } from '@angular/core';
import { IconBaseDirective, iconTemplate } from '@ui-kit/icons/icon-base.directive';
import * as drawings from './drawings.model';

@Component({ selector: 'app-icon-bell', template: iconTemplate })
export class IconBellComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({
    linear: drawings.bell,
    filled: drawings.bellFilled,
  });
}
