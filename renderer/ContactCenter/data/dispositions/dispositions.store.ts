import { inject, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { BaseEntityStore } from '@core/store/base-entity-store';
import { loadAgainIfStoreChanged } from '@core/store/run-load';
import { singleFlight, withRetry } from '@core/utils/async-utils.model';
import type { Disposition } from './disposition.model';
import { DispositionsApiService } from './dispositions-api.service';

/** The possible outcomes of calls. The store's `error` is true if they couldn't be loaded. */
@Service()
export class DispositionsStore extends BaseEntityStore<Disposition> {
  private readonly dispositionsApiService = inject(DispositionsApiService);

  constructor() {
    super({ error: false }, { name: 'campaign_dispositions', idKey: 'id' });
  }

  /**
   * Loads the list once. If this fails, the store stays in the loading state, so that the page
   * doesn't show an empty list.
   */
  @singleFlight()
  async init(): Promise<boolean> {
    if (this.getValue().cached) return true;
    try {
      await withRetry(() => this.load(), { max: 5, delayInMs: 0 });
      this.setError(false);
      return true;
    } catch (error) {
      console.error('[DispositionsStore.init]:', toLoggedError(error));
      this.setError(true);
      return false;
    }
  }

  async load(): Promise<void> {
    this.set(await loadAgainIfStoreChanged(this, () => this.dispositionsApiService.getAll()));
  }
}
