/*
 * Answers whether the user may view the API and CRM integrations, each of which has its own scope
 * and is checked independently.
 */
import { inject, Service } from '@angular/core';
import { AccessControlService } from '@core/access-control/access-control.service';

@Service()
export class IntegrationsAccessControlService {
  private readonly accessControlService = inject(AccessControlService);

  mayViewApi(): boolean {
    return this.accessControlService.isAllowed('view', 'integrations:api');
  }

  mayViewCrm(): boolean {
    return this.accessControlService.isAllowed('view', 'integrations:crm');
  }
}
