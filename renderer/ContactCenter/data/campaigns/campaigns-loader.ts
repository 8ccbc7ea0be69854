import { HttpErrorResponse } from '@angular/common/http';
import { inject, type OnDestroy, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { EMPTY, of, retry, type Subscription, switchMap, timer } from 'rxjs';
import type { Campaign } from './campaign.model';
import { CampaignsApiService } from './campaigns-api.service';
import { CampaignsStore } from './campaigns.store';

export const READ_PERIOD_MS = 3000;

/** Whether the backend has denied access to the campaign. A retry would fail too. */
const isForbidden = (error: unknown): boolean =>
  error instanceof HttpErrorResponse && error.status === 403;

@Service()
export class CampaignsLoader implements OnDestroy {
  private readonly campaignsApiService = inject(CampaignsApiService);
  private readonly campaignsStore = inject(CampaignsStore);
  /** The running retries, by campaign id. */
  private readonly retries = new Map<string, Subscription>();

  /**
   * Reloads the campaign, or removes it from the store if the backend no longer has it. Throws if
   * the request fails for another reason.
   */
  async refresh(id: string): Promise<void> {
    this.storeOrRemove(id, await this.fetchCampaign(id));
  }

  /**
   * Reloads the campaign. After a failure, retries in the background until a request succeeds or
   * the backend denies access.
   */
  async refreshWithRetries(id: string): Promise<void> {
    try {
      await this.refresh(id);
    } catch (error) {
      console.error('[CampaignsLoader.refreshWithRetries]:', id, toLoggedError(error));
      if (!isForbidden(error)) this.startRetries(id);
    }
  }

  /**
   * Call this before changing a campaign. Otherwise, the late response to a retry could restore the
   * old version in the store.
   */
  stopRetries(id: string): void {
    this.retries.get(id)?.unsubscribe();
    this.retries.delete(id);
  }

  ngOnDestroy(): void {
    for (const retrySubscription of this.retries.values()) retrySubscription.unsubscribe();
  }

  /** Loads one campaign. If that fails, the store keeps the old version. */
  async reload(id: string): Promise<void> {
    this.campaignsStore.setLoadingById(id, true);
    try {
      this.campaignsStore.put([await this.campaignsApiService.getOne(id)]);
    } catch (error) {
      console.error('[CampaignsLoader.reload]:', id, toLoggedError(error));
    }
    this.campaignsStore.setLoadingById(id, false);
  }

  private startRetries(id: string): void {
    this.stopRetries(id);
    const giveUp$ = EMPTY;
    const restartTimer$ = of(null);
    const retrySubscription = timer(READ_PERIOD_MS)
      .pipe(
        switchMap(() => this.fetchCampaign(id)),
        retry({ delay: (error: unknown) => (isForbidden(error) ? giveUp$ : restartTimer$) }),
      )
      .subscribe((campaign) => this.storeOrRemove(id, campaign));
    this.retries.set(id, retrySubscription);
  }

  /** Returns null if the campaign no longer exists. */
  private async fetchCampaign(id: string): Promise<Campaign | null> {
    try {
      return await this.campaignsApiService.getOne(id, { force: true });
    } catch (error) {
      if (error instanceof HttpErrorResponse && error.status === 404) return null;
      throw error;
    }
  }

  private storeOrRemove(id: string, campaign: Campaign | null): void {
    if (campaign) this.campaignsStore.put([campaign]);
    else this.campaignsStore.remove(id);
  }
}
