/*
 * Answers whether the signed-in user may see or change statuses, each call asking
 * `AccessControlService` anew with `view` or `full` on `statuses`.
 */
import { inject, Service } from '@angular/core';
import { AccessControlService } from '@core/access-control/access-control.service';

@Service()
export class StatusesAccessControlService {
  private readonly accessControlService = inject(AccessControlService);

  mayView(): boolean {
    return this.accessControlService.isAllowed('view', 'statuses');
  }

  mayEdit(): boolean {
    return this.accessControlService.isAllowed('full', 'statuses');
  }
}
