import { inject, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { BaseEntityStore } from '@core/store/base-entity-store';
import { singleFlight, withRetry } from '@core/utils/async-utils.model';
import type { Disposition } from './disposition.model';
import { DispositionsApiService } from './dispositions-api.service';

/** The outcomes that calls can have. Its error is true after a load or a change that failed. */
@Service()
export class DispositionsStore extends BaseEntityStore<Disposition> {
  private readonly dispositionsApiService = inject(DispositionsApiService);

  constructor() {
    super({ error: false }, { name: 'campaign_dispositions', idKey: 'id' });
  }

  /**
   * Loads the list once. The store stays in its loading state after a failure, since the list may
   * not be empty.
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

  /** A list that was asked for before a change may not have it, and is asked for again. */
  async load(): Promise<void> {
    const { count } = this.changeLog;
    const dispositions = await this.dispositionsApiService.getAll();
    if (this.changeLog.count !== count) return this.load();
    this.set(dispositions);
  }
}
