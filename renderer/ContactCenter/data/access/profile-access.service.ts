/*
 * Answers whether the user may view or edit the profile, as two separate checks on the same
 * "profile" scope.
 */
import { inject, Service } from '@angular/core';
import { AccessControlService } from '@core/access-control/access-control.service';

@Service()
export class ProfileAccessService {
  private readonly accessControlService = inject(AccessControlService);

  mayViewProfile(): boolean {
    return this.accessControlService.isAllowed('view', 'profile');
  }

  mayEditProfile(): boolean {
    return this.accessControlService.isAllowed('edit', 'profile');
  }
}
