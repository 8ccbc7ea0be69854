/*
 * Defines three icon components that differ only in their selector and drawing. They share one
 * template and inherit the rest from the base directive. Each drawing is a signal with a fixed
 * value, because it doesn't depend on the icon's type.
 */
import { Component, signal } from '@angular/core';
import { IconBaseDirective, iconTemplate } from '@ui-kit/icons/icon-base.directive';
import * as drawings from './drawings.model';

// These icons look the same in both types, "linear" and "filled".

@Component({ selector: 'app-icon-headset', template: iconTemplate })
export class IconHeadsetComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.headset);
}

@Component({ selector: 'app-icon-necktie', template: iconTemplate })
export class IconNecktieComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.necktie);
}

@Component({ selector: 'app-icon-sunglasses', template: iconTemplate })
export class IconSunglassesComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.sunglasses);
}
