/*
 * Declares four icon components that differ only in their selector and drawing. They share the
 * template `iconTemplate` and the base class `IconBaseDirective`, and each puts its drawing in a
 * signal named `drawing`, so a new icon needs just an entry in `drawings.model` and a similar
 * class.
 */
import { Component, signal } from '@angular/core';
import { IconBaseDirective, iconTemplate } from '@ui-kit/icons/icon-base.directive';
import * as drawings from './drawings.model';

@Component({ selector: 'app-icon-camera', template: iconTemplate })
export class IconCameraComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.camera);
}

@Component({ selector: 'app-icon-location', template: iconTemplate })
export class IconLocationComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.location);
}

@Component({ selector: 'app-icon-lock-open', template: iconTemplate })
export class IconLockOpenComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.lockOpen);
}

@Component({ selector: 'app-icon-minus', template: iconTemplate })
export class IconMinusComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.minus);
}
