import { Component, signal } from '@angular/core';
import { IconBaseDirective, iconTemplate } from '@ui-kit/icons/icon-base.directive';
import * as drawings from './drawings.model';

@Component({ selector: 'app-icon-add-to-call', template: iconTemplate })
export class IconAddToCallComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.addToCall);
}

@Component({ selector: 'app-icon-backspace', template: iconTemplate })
export class IconBackspaceComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.backspace);
}

@Component({ selector: 'app-icon-campaign', template: iconTemplate })
export class IconCampaignComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.campaign);
}

@Component({ selector: 'app-icon-intercept', template: iconTemplate })
export class IconInterceptComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.intercept);
}

@Component({ selector: 'app-icon-microphone', template: iconTemplate })
export class IconMicrophoneComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.microphone);
}

@Component({ selector: 'app-icon-microphone-off', template: iconTemplate })
export class IconMicrophoneOffComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.microphoneOff);
}

@Component({ selector: 'app-icon-note', template: iconTemplate })
export class IconNoteComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.note);
}

@Component({ selector: 'app-icon-transfer', template: iconTemplate })
export class IconTransferComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.transfer);
}
