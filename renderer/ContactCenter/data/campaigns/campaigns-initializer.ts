/*
 * Fills the campaigns store from five parallel loads and then subscribes to the store's own
 * changes to keep the data current. Each load writes its part as soon as it arrives, while `init`
 * sums up the outcome in `firstLoad` and `error`. `firstLoad` goes from 'running' to 'done' or
 * 'failed' and never leaves 'done' again, which lets `init` run repeatedly. Waiting code such as
 * `CampaignsQuery.whenComplete` relies on that field.
 */
import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { isSameError, toLoggedError } from '@core/http/logged-error.model';
import { isSameList, readOnChange } from '@core/store/read-on-change';
import type { LoadOptions } from '@core/store/run-load';
import { mapAsync } from '@core/utils/array-utils.model';
import { distinctUntilChanged, map } from 'rxjs';
import { DispositionsActualizer } from '../dispositions/dispositions-actualizer';
import { DispositionsStore } from '../dispositions/dispositions.store';
import { listActiveDispositionIds, listPreparingIds } from './campaign-rules.model';
import { type Campaign, campaignModes } from './campaign.model';
import { CampaignStateActualizer } from './campaign-state-actualizer';
import { CampaignsApiService } from './campaigns-api.service';
import { CampaignsStore } from './campaigns.store';

/** Loads all campaign data, and starts the services that keep it up to date. */
@Service()
export class CampaignsInitializer {
  private readonly campaignsApiService = inject(CampaignsApiService);
  private readonly campaignsStore = inject(CampaignsStore);
  private readonly campaignStateActualizer = inject(CampaignStateActualizer);
  private readonly dispositionsStore = inject(DispositionsStore);
  private readonly dispositionsActualizer = inject(DispositionsActualizer);
  private readonly destroyRef = inject(DestroyRef);

  /**
   * Reports failure by returning false and storing the error, so callers must check the result
   * instead of catching. With `skipLoadingIndication`, the previous `error` and `firstLoad` stay
   * in place while the load runs.
   */
  async init({ skipLoadingIndication = false }: LoadOptions = {}): Promise<boolean> {
    if (!skipLoadingIndication) this.showLoadingUntilCampaignsAreSet();
    try {
      // The first failure ends the wait but doesn't cancel the other loads. Their results can
      // still reach the store after `init` has returned false.
      await Promise.all([
        this.loadCampaigns(),
        this.loadArchived(),
        this.loadDispositionsByMode(),
        this.loadDefaultAssignments(),
        this.loadDispositions(),
      ]);
    } catch (error) {
      this.storeFailure(error);
      return false;
    }
    // Subscribes only once, because `init` also runs on reloads.
    const areUpdatesRunning = this.campaignsStore.getValue().firstLoad === 'done';
    // The check must be made before `firstLoad` is set to 'done' below, or the updates would never
    // start. After a failed first load the value isn't 'done', so the first successful reload
    // starts them.
    if (!areUpdatesRunning) this.startUpdates();
    this.campaignsStore.update({ firstLoad: 'done', error: null });
    return true;
  }

  /**
   * Shows the loading indicator until the campaigns are loaded. The indicator stays after a
   * failure, so that the page doesn't show an empty list.
   */
  private showLoadingUntilCampaignsAreSet(): void {
    // Keeps 'done' during a reload. Going back to 'running' would make `whenComplete` wait again
    // and would let `init` subscribe a second time.
    this.campaignsStore.update(({ firstLoad }) => ({
      loading: true,
      error: null,
      firstLoad: firstLoad === 'done' ? 'done' : 'running',
    }));
  }

  private storeFailure(error: unknown): void {
    // This update comes before the check for a repeated error, so `firstLoad` leaves 'running'
    // even when nothing new is reported. A reload that fails after an earlier success stays
    // 'done', since the store still has usable data.
    this.campaignsStore.update(({ firstLoad }) => ({
      firstLoad: firstLoad === 'done' ? 'done' : 'failed',
    }));
    // Matters for reloads without the loading indicator, because the indicator clears the stored
    // error first. Periodic failures with the same cause are then logged and stored once.
    const isAlreadyReported = isSameError(error, this.campaignsStore.getValue().error);
    if (isAlreadyReported) return;
    console.error('[CampaignsInitializer.init]:', toLoggedError(error));
    this.campaignsStore.setError(error);
  }

  private async loadCampaigns(): Promise<void> {
    this.campaignsStore.set(await this.campaignsApiService.getAll());
  }

  private async loadArchived(): Promise<void> {
    this.campaignsStore.archive(await this.campaignsApiService.getArchived());
  }

  private async loadDispositionsByMode(): Promise<void> {
    // Requests the dispositions of each mode separately and pairs every answer with its mode, so
    // that the pairs can become an object keyed by mode. One failed request fails the whole step,
    // and then no mode is updated.
    const modesWithDispositions = await mapAsync(campaignModes, async (mode) => {
      const dispositionIds = await this.campaignsApiService.getDispositionsByMode(mode);
      return [mode, dispositionIds] as const;
    });
    this.campaignsStore.update(({ configurableSystemDispositionsByMode }) => ({
      configurableSystemDispositionsByMode: {
        ...configurableSystemDispositionsByMode,
        ...Object.fromEntries(modesWithDispositions),
      },
    }));
  }

  private async loadDefaultAssignments(): Promise<void> {
    const defaultAssignments = await this.campaignsApiService.getDefaultAssignments();
    this.campaignsStore.update({ defaultAssignments });
  }

  private async loadDispositions(): Promise<void> {
    // The dispositions store signals failure through its result. Throwing turns that into a
    // rejection, so that `init` fails as it does for the other loads.
    if (!(await this.dispositionsStore.init())) throw new Error('dispositions are missing');
  }

  private startUpdates(): void {
    const campaigns$ = readOnChange(this.campaignsStore.changes$, () =>
      this.campaignsStore.getAll(),
    );
    // Many store changes leave the selected ids as they were but still produce a new array.
    // Comparing the contents keeps those changes from reaching the actualizers. `destroyRef` is
    // passed explicitly because this runs after an `await`, outside the injection context.
    const selectIds = (listIds: (campaigns: readonly Campaign[]) => readonly string[]) =>
      campaigns$.pipe(
        map(listIds),
        distinctUntilChanged(isSameList),
        takeUntilDestroyed(this.destroyRef),
      );
    const preparingIds$ = selectIds(listPreparingIds);
    // Passes the complete current list on each change, not just the ids that were added.
    preparingIds$.subscribe((ids) => this.campaignStateActualizer.listenUntilPrepared(ids));
    const activeDispositionIds$ = selectIds(listActiveDispositionIds);
    // Receives the stream itself, so one call also covers dispositions that become active later.
    this.dispositionsActualizer.loadWhenMissing(activeDispositionIds$);
  }
}
