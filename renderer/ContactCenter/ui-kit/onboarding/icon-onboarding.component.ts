/*
 * Draws the onboarding icon with the shared icon template, while the base class chooses between
 * the linear and the filled drawing.
 */
import { Component } from '@angular/core';
import { IconBaseDirective, iconTemplate } from '@ui-kit/icons/icon-base.directive';
import * as drawings from './drawings.model';

@Component({ selector: 'app-icon-onboarding', template: iconTemplate })
export class IconOnboardingComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({
    linear: drawings.onboarding,
    filled: drawings.onboardingFilled,
  });
}
