import { inject, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { sendOrFindAfterLostAnswer } from '@core/http/lost-answer.model';
import { transaction } from '@core/store/transaction';
import { diffByKey, difference } from '@core/utils/array-utils.model';
import { FileLoader } from '@core/utils/file-loader.service';
import { EMPTY, firstValueFrom, Subject, switchMap, timer } from 'rxjs';
import { activeCampaignStates } from './campaign-rules.model';
import type { Campaign, CampaignOperationType, CampaignState } from './campaign.model';
import { CampaignsApiService } from './campaigns-api.service';
import { CampaignsLoader } from './campaigns-loader';
import { CampaignsStore } from './campaigns.store';

/** The pause between the last change to a campaign and the reload of all campaigns. */
const STABLE_PERIOD_MS = 500;

@Service()
export class CampaignsService {
  private readonly campaignsApiService = inject(CampaignsApiService);
  private readonly campaignsLoader = inject(CampaignsLoader);
  private readonly campaignsStore = inject(CampaignsStore);
  private readonly fileLoader = inject(FileLoader);

  private readonly _failures$ = new Subject<unknown>();
  /** Emits an error when a user action fails. Loading errors are in the store instead. */
  readonly failures$ = this._failures$.asObservable();

  /**
   * Returns the id of the new campaign. Unlike the other actions, this one throws when it fails.
   */
  async create(): Promise<string> {
    this.campaignsStore.setLoading(true);
    const campaign = await this.runAction('[CampaignsService.create]:', () =>
      this.campaignsApiService.create(),
    );
    transaction(() => {
      if (campaign) this.campaignsStore.add(campaign, { atFront: true });
      this.campaignsStore.setLoading(false);
    });
    if (!campaign) throw new Error('campaign was not created');
    return campaign.id;
  }

  /**
   * Loads the current campaign, applies the change and saves the result, so that colleagues'
   * changes aren't lost. Saves nothing if `applyChange` returns null. Returns whether the campaign
   * was saved.
   */
  update(
    id: string,
    applyChange: (campaign: Campaign) => Campaign | null | Promise<Campaign | null>,
  ): Promise<boolean> {
    return this.runWithLoadingFlag(id, async () => {
      const savedCampaign = await this.runAction('[CampaignsService.update]:', async () => {
        const currentCampaign = await this.campaignsApiService.getOne(id, { force: true });
        const changedCampaign = await applyChange(currentCampaign);
        if (!changedCampaign) return null;
        const state = await this.campaignsApiService.update(changedCampaign);
        return { ...changedCampaign, state };
      });
      if (savedCampaign) this.campaignsStore.put([savedCampaign]);
      return !!savedCampaign;
    });
  }

  /**
   * Reloads a campaign that the user is still creating. If a colleague has deleted the campaign, a
   * new one is created in its place. Returns undefined after a failure.
   */
  restoreDraft(id: string): Promise<Campaign | undefined> {
    return this.runWithLoadingFlag(id, () =>
      this.runAction('[CampaignsService.restoreDraft]:', async () => {
        await this.campaignsLoader.refresh(id);
        const existingDraft = this.campaignsStore.getEntity(id);
        if (existingDraft) return existingDraft;
        const newDraft = await this.campaignsApiService.create();
        this.campaignsStore.add(newDraft, { atFront: true });
        return newDraft;
      }),
    );
  }

  /**
   * Reloads the campaign, and deletes it if `mayDelete` allows this for its current state. A
   * campaign that no longer exists counts as deleted.
   */
  delete(
    id: string,
    mayDelete: (state: CampaignState) => boolean,
  ): Promise<'deleted' | 'kept' | 'failed'> {
    return this.runWithLoadingFlag(id, async () => {
      const result = await this.runAction('[CampaignsService.delete]:', () =>
        this.deleteIfAllowed(id, mayDelete),
      );
      if (result) return result;
      await this.campaignsLoader.refreshWithRetries(id);
      return 'failed';
    });
  }

  /** Starts, resumes or pauses the campaign, unless another action on this campaign is running. */
  async setState(id: string, operation: CampaignOperationType): Promise<void> {
    // The second click of a double click can arrive before the button is disabled.
    const isActionRunning = this.campaignsStore.getValue().loadingById[id];
    if (isActionRunning) return;
    await this.runWithLoadingFlag(id, async () => {
      await this.runAction('[CampaignsService.setState]:', () =>
        this.campaignsApiService.setState(id, operation),
      );
      // Reloads the campaign even after a failure, because its state may have changed anyway, for
      // example if only the response was lost.
      await this.campaignsLoader.refreshWithRetries(id);
    });
  }

  /** Reloads all campaigns as soon as none of them is being loaded or changed. */
  refresh(): Promise<void> {
    return this.runLoad('[CampaignsService.refresh]:', () => this.reloadAll());
  }

  /** Like `refresh`, but only logs a failure, because the user didn't start the reload. */
  async refreshQuietly(): Promise<void> {
    try {
      await this.reloadAll();
    } catch (error) {
      console.error('[CampaignsService.refreshQuietly]:', toLoggedError(error));
    }
  }

  /** Reloads the campaigns that the user was added to or removed from. */
  refreshByUser(userGuid: string): Promise<void> {
    return this.runLoad('[CampaignsService.refreshByUser]:', async () => {
      const currentCampaigns = await this.campaignsApiService.getCampaignsForUser(
        userGuid,
        activeCampaignStates,
      );
      transaction(() => {
        for (const { id, name } of currentCampaigns) this.campaignsStore.update(id, { name });
      });
      const isActiveForUser = ({ agents, state }: Campaign) =>
        agents.includes(userGuid) && activeCampaignStates.includes(state);
      const storedCampaigns = this.campaignsStore.getAll().filter(isActiveForUser);
      const { added, removed } = diffByKey(storedCampaigns.map(toId), currentCampaigns.map(toId));
      await this.reloadByIds([...added, ...removed]);
    });
  }

  refreshByIds(ids: string[]): Promise<void> {
    return this.runLoad('[CampaignsService.refreshByIds]:', () => this.reloadByIds(ids));
  }

  /** Downloads a list of the area codes that the campaign's numbers don't cover. */
  async downloadPresenceReport(id: string): Promise<void> {
    const report = await this.runAction('[CampaignsService.downloadPresenceReport]:', () =>
      this.campaignsApiService.getPresenceReport(id),
    );
    if (report) this.fileLoader.downloadBlob(report.blob, report);
  }

  private async deleteIfAllowed(
    id: string,
    mayDelete: (state: CampaignState) => boolean,
  ): Promise<'deleted' | 'kept'> {
    await this.campaignsLoader.refresh(id);
    const campaign = this.campaignsStore.getEntity(id);
    if (!campaign) return 'deleted';
    if (!mayDelete(campaign.state)) return 'kept';
    const deleteCampaign = async () => {
      const archivedCampaign = await this.campaignsApiService.delete(id);
      this.campaignsStore.archive([archivedCampaign]);
    };
    const isDeletedAnyway = async () => {
      await this.campaignsLoader.refresh(id);
      return !this.campaignsStore.getEntity(id);
    };
    await sendOrFindAfterLostAnswer(deleteCampaign, isDeletedAnyway);
    return 'deleted';
  }

  private waitUntilStable(): Promise<unknown> {
    return firstValueFrom(
      this.campaignsStore.isStable$.pipe(
        switchMap((isStable) => (isStable ? timer(STABLE_PERIOD_MS) : EMPTY)),
      ),
    );
  }

  private async reloadAll(): Promise<void> {
    await this.waitUntilStable();
    const { entities: previousEntities } = this.campaignsStore.getValue();
    // The response may be older than changes that were made during the request.
    const isUnchangedSinceRequest = (id: string) =>
      this.campaignsStore.getEntity(id) === previousEntities[id];
    const campaigns = await this.campaignsApiService.getAll();
    this.campaignsStore.put(campaigns.filter(({ id }) => isUnchangedSinceRequest(id)));
    // Missing campaigns were probably deleted. Requesting them by id confirms it.
    const missingIds = difference(Object.keys(previousEntities), campaigns.map(toId));
    await this.reloadByIds(missingIds.filter(isUnchangedSinceRequest));
  }

  private async reloadByIds(ids: string[]): Promise<void> {
    if (ids.length === 0) return;
    const { general, archived } = await this.campaignsApiService.getByIds(ids);
    const unknownIds = difference(ids, [...general, ...archived].map(toId));
    transaction(() => {
      this.campaignsStore.put(general);
      this.campaignsStore.archive(archived);
      this.campaignsStore.remove(unknownIds);
    });
  }

  /** If the task fails, sets the store's `error`. */
  private async runLoad(logTag: string, task: () => Promise<void>): Promise<void> {
    this.campaignsStore.setError(null);
    try {
      await task();
    } catch (error) {
      console.error(logTag, toLoggedError(error));
      this.campaignsStore.setError(error);
    }
  }

  /** If the task fails, emits the error on `failures$` and returns undefined. */
  private async runAction<Answer>(
    logTag: string,
    task: () => Promise<Answer>,
  ): Promise<Answer | undefined> {
    try {
      return await task();
    } catch (error) {
      console.error(logTag, toLoggedError(error));
      this._failures$.next(error);
      return undefined;
    }
  }

  private async runWithLoadingFlag<Result>(
    id: string,
    task: () => Promise<Result>,
  ): Promise<Result> {
    this.campaignsLoader.stopRetries(id);
    this.campaignsStore.setLoadingById(id, true);
    try {
      return await task();
    } finally {
      this.campaignsStore.setLoadingById(id, false);
    }
  }
}

const toId = ({ id }: { id: string }) => id;
