import { inject, Service, type OnDestroy } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { concat, defer, exhaustMap, interval, type Subscription, takeUntil, timer } from 'rxjs';
import { CampaignsLoader, READ_PERIOD_MS } from './campaigns-loader';
import { CampaignsStore } from './campaigns.store';

const LONG_READ_PERIOD_MS = 30_000;
/** A preparation that takes longer is told, and read less often. */
const EXPECTED_TIME_MS = 180_000;

/** Polls campaigns while the backend prepares them. */
@Service()
export class CampaignStateActualizer implements OnDestroy {
  private readonly campaignsLoader = inject(CampaignsLoader);
  private readonly campaignsStore = inject(CampaignsStore);
  private readonly watches = new Map<string, Subscription>();

  /**
   * Expects the ids of all campaigns that are being prepared. Other campaigns are no longer polled.
   */
  listenUntilPrepared(ids: readonly string[]): void {
    for (const [id, watch] of this.watches) {
      if (ids.includes(id)) continue;
      watch.unsubscribe();
      this.watches.delete(id);
    }
    for (const id of ids) {
      if (!this.watches.has(id)) this.watches.set(id, this.watch(id));
    }
  }

  ngOnDestroy(): void {
    this.listenUntilPrepared([]);
  }

  private watch(id: string): Subscription {
    const isLate$ = timer(EXPECTED_TIME_MS);
    return concat(
      interval(READ_PERIOD_MS).pipe(takeUntil(isLate$)),
      defer(() => {
        this.reportStuck(id);
        return interval(LONG_READ_PERIOD_MS);
      }),
    )
      .pipe(exhaustMap(() => this.read(id)))
      .subscribe();
  }

  private async read(id: string): Promise<void> {
    try {
      await this.campaignsLoader.refresh(id);
    } catch (error) {
      // The next request may succeed.
      console.error(
        `[CampaignStateActualizer.read]: couldn't update state of the ${id} campaign`,
        toLoggedError(error),
      );
    }
  }

  private reportStuck(id: string): void {
    console.error(`[CampaignStateActualizer.reportStuck]: campaign ${id} is stuck`);
    const { name } = this.campaignsStore.getEntity(id) ?? {};
    this.campaignsStore.setError(`Campaign ${name} is stuck in Preparing state`);
  }
}
