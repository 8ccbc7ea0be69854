import { inject, Service, signal } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { CampaignsApiService } from '@data/campaigns/campaigns-api.service';
import { CampaignsStore } from '@data/campaigns/campaigns.store';

/**
 * Loads campaigns that appear in a report but not in the store. One request covers all rows, and
 * each id is requested only once.
 */
@Service()
export class CampaignsLookup {
  private readonly campaignsApiService = inject(CampaignsApiService);
  private readonly campaignsStore = inject(CampaignsStore);

  private readonly requestedIds = new Set<string>();
  private pendingIds: string[] = [];
  private readonly answeredIds = signal<ReadonlySet<string>>(new Set());

  isAnswered(id: string): boolean {
    return this.answeredIds().has(id);
  }

  request(id: string): void {
    if (this.requestedIds.has(id)) return;
    this.requestedIds.add(id);
    if (this.pendingIds.push(id) === 1) queueMicrotask(() => void this.load());
  }

  private async load(): Promise<void> {
    const ids = this.pendingIds;
    this.pendingIds = [];
    try {
      const { general, archived } = await this.campaignsApiService.getByIds(ids);
      this.campaignsStore.put(general);
      this.campaignsStore.archive(archived);
    } catch (error) {
      console.error('[CampaignsLookup.load]:', toLoggedError(error));
    }
    this.answeredIds.update((answeredIds) => new Set([...answeredIds, ...ids]));
  }
}
