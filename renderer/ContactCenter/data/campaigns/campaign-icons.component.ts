/*
 * Two icons that share the template and base class of the UI kit and differ only in their drawing:
 * one offers a drawing for the "linear" type, the other has a single fixed drawing.
 */
import { Component, signal } from '@angular/core';
import { IconBaseDirective, iconTemplate } from '@ui-kit/icons/icon-base.directive';
import * as drawings from './drawings.model';

@Component({ selector: 'app-icon-scheduled', template: iconTemplate })
export class IconScheduledComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({ linear: drawings.scheduled });
}

@Component({ selector: 'app-icon-lever-arm', template: iconTemplate })
export class IconLeverArmComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.leverArm);
}
