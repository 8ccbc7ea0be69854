import { Component } from '@angular/core';
import { IconBadgeComponent } from '@ui-kit/badges/icon-badge.component';
import { IconEyeComponent } from '@ui-kit/icons/icons.component';

/** An icon next to the name of a supervisor or a supervisor role. */
@Component({
  selector: 'app-supervisor-badge',
  imports: [IconBadgeComponent, IconEyeComponent],
  template: `
    <app-icon-badge color="light" tooltip="Supervisor" id-test="supervisor-badge">
      <app-icon-eye class="icon--12px" type="filled" />
    </app-icon-badge>
  `,
  styles: `
    :host {
      display: flex;
    }
  `,
})
export class SupervisorBadgeComponent {}
