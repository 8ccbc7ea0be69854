/*
 * Keeps one polling stream for each campaign that is being prepared. A stream reads at the normal
 * rate for three minutes, then reports the campaign as stuck and goes on at a slower rate until
 * its id is no longer passed to `listenUntilPrepared`. Results are not handled here: the loader
 * does the refreshing.
 */
import { inject, Service, type OnDestroy } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { concat, defer, exhaustMap, interval, type Subscription, takeUntil, timer } from 'rxjs';
import { CampaignsLoader, READ_PERIOD_MS } from './campaigns-loader';
import { CampaignsStore } from './campaigns.store';

const RARE_READ_PERIOD_MS = 30_000;
/**
 * If preparing a campaign takes longer, the user is informed and the campaign is polled less often.
 */
const MAX_PREPARATION_MS = 180_000;

/** Polls campaigns while the backend prepares them. */
@Service()
export class CampaignStateActualizer implements OnDestroy {
  private readonly campaignsLoader = inject(CampaignsLoader);
  private readonly campaignsStore = inject(CampaignsStore);
  private readonly pollSubscriptions = new Map<string, Subscription>();

  /** Starts polling these campaigns, and stops polling all others. */
  listenUntilPrepared(ids: readonly string[]): void {
    for (const [id, pollSubscription] of this.pollSubscriptions) {
      if (ids.includes(id)) continue;
      pollSubscription.unsubscribe();
      this.pollSubscriptions.delete(id);
    }
    for (const id of ids) {
      // A running poll is left alone. Restarting it would also restart its three minutes, and a
      // stuck campaign might never be reported.
      if (!this.pollSubscriptions.has(id)) this.pollSubscriptions.set(id, this.startPolling(id));
    }
  }

  ngOnDestroy(): void {
    this.listenUntilPrepared([]);
  }

  private startPolling(id: string): Subscription {
    // `takeUntil` completes the interval, which is what lets `concat` move on to the rare polls.
    const frequentPolls$ = interval(READ_PERIOD_MS).pipe(takeUntil(timer(MAX_PREPARATION_MS)));
    // `defer` holds back the report until the rare polls begin. The first of them follows 30
    // seconds later.
    const rarePolls$ = defer(() => {
      this.reportStuck(id);
      return interval(RARE_READ_PERIOD_MS);
    });
    // `exhaustMap` skips ticks while a read is pending, so slow requests for a campaign don't pile
    // up.
    return concat(frequentPolls$, rarePolls$)
      .pipe(exhaustMap(() => this.read(id)))
      .subscribe();
  }

  /**
   * Must not reject, because an error would end the stream.
   */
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
