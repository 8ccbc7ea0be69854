import { HttpErrorResponse } from '@angular/common/http';
import { inject, type OnDestroy, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { EMPTY, of, retry, type Subscription, switchMap, timer } from 'rxjs';
import type { Campaign } from './campaign.model';
import { CampaignsApiService } from './campaigns-api.service';
import { CampaignsStore } from './campaigns.store';

export const READ_PERIOD_MS = 3000;

/** Whether asking again is of no use, since the user may not read the campaign. */
const isForbidden = (error: unknown): boolean =>
  error instanceof HttpErrorResponse && error.status === 403;

@Service()
export class CampaignsLoader implements OnDestroy {
  private readonly campaignsApiService = inject(CampaignsApiService);
  private readonly campaignsStore = inject(CampaignsStore);
  /** Readings that are repeated until they succeed, by campaign id. */
  private readonly readings = new Map<string, Subscription>();

  /**
   * Reads the campaign as it is now. One that doesn't exist any more leaves the store; another
   * failure is thrown.
   */
  async refresh(id: string): Promise<void> {
    this.take(id, await this.find(id));
  }

  /** Resolves after the first reading. If that fails, others follow until one succeeds. */
  async readUntilKnown(id: string): Promise<void> {
    try {
      await this.refresh(id);
    } catch (error) {
      console.error('[CampaignsLoader.readUntilKnown]:', id, toLoggedError(error));
      if (!isForbidden(error)) this.repeatReading(id);
    }
  }

  /** To be called before the campaign is changed, since a reading may answer later. */
  stopReading(id: string): void {
    this.readings.get(id)?.unsubscribe();
    this.readings.delete(id);
  }

  ngOnDestroy(): void {
    for (const reading of this.readings.values()) reading.unsubscribe();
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

  private repeatReading(id: string): void {
    this.stopReading(id);
    const reading = timer(READ_PERIOD_MS)
      .pipe(
        switchMap(() => this.find(id)),
        retry({ delay: (error: unknown) => (isForbidden(error) ? EMPTY : of(null)) }),
      )
      .subscribe((campaign) => this.take(id, campaign));
    this.readings.set(id, reading);
  }

  /** Returns null if the campaign doesn't exist any more. */
  private async find(id: string): Promise<Campaign | null> {
    try {
      return await this.campaignsApiService.getOne(id, true);
    } catch (error) {
      if (error instanceof HttpErrorResponse && error.status === 404) return null;
      throw error;
    }
  }

  private take(id: string, campaign: Campaign | null): void {
    if (campaign) this.campaignsStore.put([campaign]);
    else this.campaignsStore.remove(id);
  }
}
