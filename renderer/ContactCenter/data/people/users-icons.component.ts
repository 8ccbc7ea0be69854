/*
 * Defines small icon components that differ in their selector and their drawing. They share
 * `iconTemplate` and inherit the rest from `IconBaseDirective`, so a class here supplies just a
 * `drawing` signal filled from the drawings module. Nothing in these classes changes that signal
 * later, so the choice of component fixes the picture. A new icon needs its own drawing and its
 * own selector.
 */
import { Component, signal } from '@angular/core';
import { IconBaseDirective, iconTemplate } from '@ui-kit/icons/icon-base.directive';
import * as drawings from './drawings.model';

@Component({ selector: 'app-icon-blocked', template: iconTemplate })
export class IconBlockedComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.blocked);
}

/** Shown for calls without an employee. */
@Component({ selector: 'app-icon-profile-off', template: iconTemplate })
export class IconProfileOffComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.profileOff);
}

@Component({ selector: 'app-icon-star', template: iconTemplate })
export class IconStarComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.star);
}

@Component({ selector: 'app-icon-spy', template: iconTemplate })
export class IconSpyComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.spy);
}

@Component({ selector: 'app-icon-whisper', template: iconTemplate })
export class IconWhisperComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.whisper);
}

@Component({ selector: 'app-icon-barge-in', template: iconTemplate })
export class IconBargeInComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.bargeIn);
}
