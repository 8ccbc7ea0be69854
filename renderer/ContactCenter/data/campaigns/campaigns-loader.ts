import { HttpErrorResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { CampaignsApiService } from './campaigns-api.service';
import { CampaignsStore } from './campaigns.store';

@Service()
export class CampaignsLoader {
  private readonly campaignsApiService = inject(CampaignsApiService);
  private readonly campaignsStore = inject(CampaignsStore);

  /**
   * Reads the campaign as it is now. One that doesn't exist any more leaves the store; another
   * failure is thrown.
   */
  async refresh(id: string): Promise<void> {
    try {
      this.campaignsStore.put([await this.campaignsApiService.getOne(id, true)]);
    } catch (error) {
      if (!(error instanceof HttpErrorResponse && error.status === 404)) throw error;
      this.campaignsStore.remove(id);
    }
  }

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
