import { inject, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { CampaignsApiService } from './campaigns-api.service';
import { CampaignsStore } from './campaigns.store';

@Service()
export class CampaignsLoader {
  private readonly campaignsApiService = inject(CampaignsApiService);
  private readonly campaignsStore = inject(CampaignsStore);

  /** Loads one campaign. A failure leaves the store as it is. */
  async reload(id: string): Promise<void> {
    this.campaignsStore.setLoadingById(id, true);
    try {
      this.campaignsStore.put([await this.campaignsApiService.getOne(id)]);
    } catch (error) {
      console.error('[CampaignsLoader.reload]:', id, toLoggedError(error));
    }
    this.campaignsStore.setLoadingById(id, false);
  }
}
