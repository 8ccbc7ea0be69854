/*
 * Defines two icons that differ only in their `drawing`. The template comes from the shared icon
 * module, and it can read `drawing` because the field is protected, not private.
 */
import { Component, signal } from '@angular/core';
import { IconBaseDirective, iconTemplate } from '@ui-kit/icons/icon-base.directive';
import * as drawings from './drawings.model';

@Component({ selector: 'app-icon-paperclip', template: iconTemplate })
export class IconPaperclipComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.paperclip);
}

@Component({ selector: 'app-icon-send', template: iconTemplate })
export class IconSendComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.send);
}
