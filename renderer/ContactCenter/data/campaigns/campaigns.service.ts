import { inject, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { transaction } from '@core/store/transaction';
import { diffByKey } from '@core/utils/array-utils.model';
import { FileLoader } from '@core/utils/file-loader.service';
import { filterTruthy } from '@core/utils/stream-operators.model';
import { firstValueFrom, map, of, switchMap, timer } from 'rxjs';
import { activeCampaignStates } from './campaign-rules.model';
import type { Campaign, CampaignOperationType } from './campaign.model';
import { CampaignsApiService } from './campaigns-api.service';
import { CampaignsStore } from './campaigns.store';

/** How long the campaigns must stay unchanged before they are all loaded again. */
const STABLE_PERIOD_MS = 500;

type Operation<Answer> = {
  logTag: string;
  /** Marked as loading while the operation runs. */
  mark?: (isRunning: boolean) => void;
  send: () => Promise<Answer>;
  apply: (answer: Answer) => void;
};

/**
 * Changes campaigns. A failure is not thrown but written to the store as its error, which screens
 * show.
 */
@Service()
export class CampaignsService {
  private readonly campaignsApiService = inject(CampaignsApiService);
  private readonly campaignsStore = inject(CampaignsStore);
  private readonly fileLoader = inject(FileLoader);

  /** Returns the id of the new campaign. Only this operation throws when it fails. */
  async create(): Promise<string> {
    const campaign = await this.operate({
      logTag: '[CampaignsService.create]:',
      mark: (isRunning) => this.campaignsStore.setLoading(isRunning),
      send: () => this.campaignsApiService.create(),
      apply: (campaign) => this.campaignsStore.add(campaign, { atFront: true }),
    });
    if (!campaign) throw new Error('campaign was not created');
    return campaign.id;
  }

  /** Returns whether the campaign was saved. */
  async update(campaign: Campaign): Promise<boolean> {
    const state = await this.operate({
      logTag: '[CampaignsService.update]:',
      mark: (isRunning) => this.campaignsStore.setLoadingById(campaign.id, isRunning),
      send: () => this.campaignsApiService.update(campaign),
      apply: (state) => this.campaignsStore.update(campaign.id, { ...campaign, state }),
    });
    return !!state;
  }

  /** Returns whether the campaign was deleted. */
  async delete(id: string): Promise<boolean> {
    const archived = await this.operate({
      logTag: '[CampaignsService.delete]:',
      mark: (isRunning) => this.campaignsStore.setLoadingById(id, isRunning),
      send: () => this.campaignsApiService.delete(id),
      apply: (campaign) => this.campaignsStore.archive([campaign]),
    });
    return !!archived;
  }

  /** Starts, resumes or pauses the campaign. */
  async setState(id: string, operation: CampaignOperationType): Promise<void> {
    await this.operate({
      logTag: '[CampaignsService.setState]:',
      mark: (isRunning) => this.campaignsStore.setLoadingById(id, isRunning),
      send: () => this.campaignsApiService.setState(id, operation),
      apply: (campaign) => this.campaignsStore.put([campaign]),
    });
  }

  /** Loads all campaigns again as soon as no other change runs. */
  async refresh(): Promise<void> {
    await firstValueFrom(
      this.campaignsStore.isStable$.pipe(
        switchMap((isStable) =>
          isStable ? timer(STABLE_PERIOD_MS).pipe(map(() => true)) : of(false),
        ),
        filterTruthy(),
      ),
    );
    const { entities: before } = this.campaignsStore.getValue();
    // The answer may take seconds, and misses what has been changed meanwhile.
    const isUnchanged = ({ id }: Campaign) => this.campaignsStore.getEntity(id) === before[id];
    await this.operate({
      logTag: '[CampaignsService.refresh]:',
      send: () => this.campaignsApiService.getAll(),
      apply: (campaigns) => this.campaignsStore.put(campaigns.filter(isUnchanged)),
    });
  }

  /** Updates the campaigns that a user works on. */
  async refreshByUser(userGuid: string): Promise<void> {
    const items = await this.operate({
      logTag: '[CampaignsService.refreshByUser]:',
      send: () => this.campaignsApiService.getCampaignsForUser(userGuid, activeCampaignStates),
      apply: (items) => items.forEach(({ id, name }) => this.campaignsStore.update(id, { name })),
    });
    if (!items) return;
    const isWorkedOn = ({ agents, state }: Campaign) =>
      agents.includes(userGuid) && activeCampaignStates.includes(state);
    const known = this.campaignsStore.getAll().filter(isWorkedOn);
    const { added, removed } = diffByKey(known.map(toId), items.map(toId));
    if (added.length + removed.length > 0) await this.refreshByIds([...added, ...removed]);
  }

  async refreshByIds(ids: string[]): Promise<void> {
    await this.operate({
      logTag: '[CampaignsService.refreshByIds]:',
      send: () => this.campaignsApiService.getByIds(ids),
      apply: ({ general, archived }) => {
        this.campaignsStore.put(general);
        this.campaignsStore.archive(archived);
      },
    });
  }

  /** Saves the list of area codes that the campaign's numbers don't cover. */
  async downloadPresenceReport(id: string): Promise<void> {
    await this.operate({
      logTag: '[CampaignsService.downloadPresenceReport]:',
      // With all campaigns marked, the table would go back to its first row.
      mark: (isRunning) => this.campaignsStore.setLoadingById(id, isRunning),
      send: () => this.campaignsApiService.getPresenceReport(id),
      apply: (report) => report && this.fileLoader.downloadBlob(report.blob, report),
    });
  }

  /** Returns the backend's answer, or undefined after a failure. */
  private async operate<Answer>({
    logTag,
    mark,
    send,
    apply,
  }: Operation<Answer>): Promise<Answer | undefined> {
    this.campaignsStore.setError(null);
    mark?.(true);
    try {
      const answer = await send();
      transaction(() => apply(answer));
      return answer;
    } catch (error) {
      console.error(logTag, toLoggedError(error));
      this.campaignsStore.setError(error);
      return undefined;
    } finally {
      mark?.(false);
    }
  }
}

const toId = ({ id }: { id: string }) => id;
