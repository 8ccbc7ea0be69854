import { Component, signal } from '@angular/core';
import { IconBaseDirective, iconTemplate } from '@ui-kit/icons/icon-base.directive';
import * as drawings from './drawings.model';

@Component({ selector: 'app-icon-reset', template: iconTemplate })
export class IconResetComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.reset);
}

/** The dot between the number of records and the number of area codes in a record list. */
@Component({
  selector: 'app-icon-divider',
  template: iconTemplate,
  styles: `
    :host {
      width: 4px;
      height: 4px;
      opacity: 0.3;
    }
  `,
})
export class IconDividerComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.divider);
}
