import { inject, Service, type OnDestroy } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { concat, defer, exhaustMap, interval, type Subscription, takeUntil, timer } from 'rxjs';
import { CampaignsLoader, READ_PERIOD_MS } from './campaigns-loader';
import { CampaignsStore } from './campaigns.store';

const LONG_READ_PERIOD_MS = 30_000;
/** If preparing a campaign takes longer, the user is informed and the campaign is polled less often. */
const EXPECTED_TIME_MS = 180_000;

/** Polls campaigns while the backend prepares them. */
@Service()
export class CampaignStateActualizer implements OnDestroy {
  private readonly campaignsLoader = inject(CampaignsLoader);
  private readonly campaignsStore = inject(CampaignsStore);
  private readonly pollSubscriptions = new Map<string, Subscription>();

  /** Starts polling these campaigns, and stops polling all others. */
  listenUntilPrepared(ids: readonly string[]): void {
    for (const [id, poll] of this.pollSubscriptions) {
      if (ids.includes(id)) continue;
      poll.unsubscribe();
      this.pollSubscriptions.delete(id);
    }
    for (const id of ids) {
      if (!this.pollSubscriptions.has(id)) this.pollSubscriptions.set(id, this.poll(id));
    }
  }

  ngOnDestroy(): void {
    this.listenUntilPrepared([]);
  }

  private poll(id: string): Subscription {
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
      // Polling continues, so the next request may succeed.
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
