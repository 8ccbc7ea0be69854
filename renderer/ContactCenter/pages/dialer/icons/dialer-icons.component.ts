/*
 * Defines the dialer's icons as small components that differ only in selector and drawing. Each
 * one extends the same base directive, uses the shared `iconTemplate` and supplies its shape
 * through a `drawing` signal taken from the drawings model. To add an icon, add a drawing there
 * and a class of the same form here.
 */
import { Component, signal } from '@angular/core';
import { IconBaseDirective, iconTemplate } from '@ui-kit/icons/icon-base.directive';
import * as drawings from './drawings.model';

@Component({ selector: 'app-icon-resume', template: iconTemplate })
export class IconResumeComponent extends IconBaseDirective {
  /**
   * The signal is created once per instance and not written again here, so the shape stays fixed
   * for the life of the icon.
   */
  protected readonly drawing = signal(drawings.resume);
}

@Component({ selector: 'app-icon-callback', template: iconTemplate })
export class IconCallbackComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.callback);
}

@Component({ selector: 'app-icon-busy', template: iconTemplate })
export class IconBusyComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.busy);
}

@Component({ selector: 'app-icon-call-missed', template: iconTemplate })
export class IconCallMissedComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.callMissed);
}

@Component({ selector: 'app-icon-call-cancel', template: iconTemplate })
export class IconCallCancelComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.callCancel);
}

@Component({ selector: 'app-icon-invalid-number', template: iconTemplate })
export class IconInvalidNumberComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.invalidNumber);
}

@Component({ selector: 'app-icon-antispam', template: iconTemplate })
export class IconAntispamComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.antispam);
}
