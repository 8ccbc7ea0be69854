/*
 * Translates questions about the autodialer into view and edit checks on two separate scopes, one
 * for campaigns and one for lists.
 */
import { inject, Service } from '@angular/core';
import { AccessControlService } from '@core/access-control/access-control.service';

@Service()
export class AutodialerAccessControlService {
  private readonly accessControlService = inject(AccessControlService);

  mayViewPage(): boolean {
    // The page depends on campaigns alone, so the right to view lists isn't checked here.
    return this.mayViewCampaigns();
  }

  mayViewCampaigns(): boolean {
    return this.accessControlService.isAllowed('view', 'autodialer:campaigns');
  }

  mayEditCampaigns(): boolean {
    return this.accessControlService.isAllowed('edit', 'autodialer:campaigns');
  }

  mayViewLists(): boolean {
    return this.accessControlService.isAllowed('view', 'autodialer:lists');
  }

  mayEditLists(): boolean {
    return this.accessControlService.isAllowed('edit', 'autodialer:lists');
  }
}
