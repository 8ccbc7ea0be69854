import { inject, Service, signal } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { CampaignsApiService } from '@data/campaigns/campaigns-api.service';
import { CampaignsStore } from '@data/campaigns/campaigns.store';

type LookupResult = 'answered' | 'failed';

/**
 * Loads campaigns that appear in a report but not in the store. One request covers all rows. Each
 * id is requested only once, unless the request fails.
 */
@Service()
export class CampaignsLookup {
  private readonly campaignsApiService = inject(CampaignsApiService);
  private readonly campaignsStore = inject(CampaignsStore);

  private readonly requestedIds = new Set<string>();
  private pendingIds: string[] = [];
  private readonly results = signal<ReadonlyMap<string, LookupResult>>(new Map());

  /** Returns undefined until the first request for the campaign has finished. */
  getResult(id: string): LookupResult | undefined {
    return this.results().get(id);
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
      this.storeResult(ids, 'answered');
    } catch (error) {
      console.error('[CampaignsLookup.load]:', toLoggedError(error));
      for (const id of ids) this.requestedIds.delete(id);
      this.storeResult(ids, 'failed');
    }
  }

  private storeResult(ids: readonly string[], result: LookupResult): void {
    this.results.update(
      (results) => new Map([...results, ...ids.map((id) => [id, result] as const)]),
    );
  }
}
