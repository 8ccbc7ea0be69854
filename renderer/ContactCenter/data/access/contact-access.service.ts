/*
 * Answers whether the user has the "full" right to contact details, with one access control check.
 */
import { inject, Service } from '@angular/core';
import { AccessControlService } from '@core/access-control/access-control.service';

@Service()
export class ContactAccessService {
  private readonly accessControlService = inject(AccessControlService);

  hasFullAccess(): boolean {
    return this.accessControlService.isAllowed('full', 'contact:info');
  }
}
