import { inject, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { CampaignsApi } from './campaigns-api.service';
import { CampaignsStore } from './campaigns.store';

@Service()
export class CampaignsLoader {
  private readonly campaignsApi = inject(CampaignsApi);
  private readonly campaignsStore = inject(CampaignsStore);

  /** Of one campaign. A failure leaves the store as it is. */
  async reload(id: string): Promise<void> {
    this.campaignsStore.setLoadingById(id, true);
    try {
      this.campaignsStore.put([await this.campaignsApi.getOne(id)]);
    } catch (error) {
      console.error('[CampaignsLoader.reload]:', id, toLoggedError(error));
    }
    this.campaignsStore.setLoadingById(id, false);
  }
}
