import { Component, signal } from '@angular/core';
import { IconBaseDirective, iconTemplate } from '@ui-kit/icons/icon-base.directive';
import * as drawings from './drawings.model';

@Component({ selector: 'app-icon-bell', template: iconTemplate })
export class IconBellComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({
    linear: drawings.bell,
    filled: drawings.bellFilled,
  });
}

@Component({ selector: 'app-icon-message', template: iconTemplate })
export class IconMessageComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.message);
}

@Component({ selector: 'app-icon-inbound', template: iconTemplate })
export class IconInboundComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.inbound);
}

@Component({ selector: 'app-icon-outbound', template: iconTemplate })
export class IconOutboundComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.outbound);
}
