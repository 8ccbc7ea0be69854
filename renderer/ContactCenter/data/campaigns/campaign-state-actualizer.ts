import { inject, Service, type OnDestroy } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import {
  catchError,
  EMPTY,
  exhaustMap,
  from,
  interval,
  type Subscription,
  takeUntil,
  timer,
} from 'rxjs';
import { CampaignsApiService } from './campaigns-api.service';
import { CampaignsStore } from './campaigns.store';

const READ_PERIOD_MS = 3000;
const TIMEOUT_MS = 180_000;

/** Polls campaigns while the backend prepares them. */
@Service()
export class CampaignStateActualizer implements OnDestroy {
  private readonly campaignsApiService = inject(CampaignsApiService);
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
    return interval(READ_PERIOD_MS)
      .pipe(
        takeUntil(timer(TIMEOUT_MS)),
        exhaustMap(() =>
          from(this.campaignsApiService.getOne(id, true)).pipe(
            catchError((error) => {
              console.error(
                `[CampaignStateActualizer.watch]: couldn't update state of the ${id} campaign`,
                toLoggedError(error),
              );
              return EMPTY; // the next request may succeed
            }),
          ),
        ),
      )
      .subscribe({
        next: (campaign) => this.campaignsStore.put([campaign]),
        complete: () => this.reportStuck(id),
      });
  }

  private reportStuck(id: string): void {
    const message = `campaign ${id} is stuck in Preparing state`;
    console.error('[CampaignStateActualizer.reportStuck]:', message);
    this.campaignsStore.setError(message);
  }
}
