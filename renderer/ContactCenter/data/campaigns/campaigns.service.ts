import { inject, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { sendOrFind } from '@core/http/lost-answer.model';
import { transaction } from '@core/store/transaction';
import { diffByKey, difference } from '@core/utils/array-utils.model';
import { FileLoader } from '@core/utils/file-loader.service';
import { filterTruthy } from '@core/utils/stream-operators.model';
import { firstValueFrom, map, of, Subject, switchMap, timer } from 'rxjs';
import { activeCampaignStates } from './campaign-rules.model';
import type { Campaign, CampaignOperationType, CampaignState } from './campaign.model';
import { CampaignsApiService } from './campaigns-api.service';
import { CampaignsLoader } from './campaigns-loader';
import { CampaignsStore } from './campaigns.store';

/** How long the campaigns must stay unchanged before they are all loaded again. */
const STABLE_PERIOD_MS = 500;

/** Changes campaigns, and reads them again. */
@Service()
export class CampaignsService {
  private readonly campaignsApiService = inject(CampaignsApiService);
  private readonly campaignsLoader = inject(CampaignsLoader);
  private readonly campaignsStore = inject(CampaignsStore);
  private readonly fileLoader = inject(FileLoader);

  private readonly _failures$ = new Subject<unknown>();
  /**
   * Emits the error of each command of the user that fails. Data that can't be read is an error of
   * the store instead.
   */
  readonly failures$ = this._failures$.asObservable();

  /** Returns the id of the new campaign. Only this command throws when it fails. */
  async create(): Promise<string> {
    this.campaignsStore.setLoading(true);
    const campaign = await this.command('[CampaignsService.create]:', () =>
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
   * Reads the campaign again and saves what `change` makes of it, so that the work of colleagues
   * stays. Null gives the save up. Returns whether it was saved.
   */
  update(
    id: string,
    change: (stored: Campaign) => Campaign | null | Promise<Campaign | null>,
  ): Promise<boolean> {
    return this.whileMarked(id, async () => {
      const saved = await this.command('[CampaignsService.update]:', async () => {
        const campaign = await change(await this.campaignsApiService.getOne(id, true));
        if (!campaign) return null;
        return { ...campaign, state: await this.campaignsApiService.update(campaign) };
      });
      if (saved) this.campaignsStore.put([saved]);
      return !!saved;
    });
  }

  /**
   * Reads a campaign that is being created again. If a colleague has deleted it, a new one takes its
   * place. Returns undefined after a failure.
   */
  restoreDraft(id: string): Promise<Campaign | undefined> {
    return this.whileMarked(id, () =>
      this.command('[CampaignsService.restoreDraft]:', async () => {
        await this.campaignsLoader.refresh(id);
        const known = this.campaignsStore.getEntity(id);
        if (known) return known;
        const campaign = await this.campaignsApiService.create();
        this.campaignsStore.add(campaign, { atFront: true });
        return campaign;
      }),
    );
  }

  /**
   * Reads the campaign again, and deletes it if `mayDelete` allows that in the state that it has by
   * now. One that is gone already counts as deleted.
   */
  delete(
    id: string,
    mayDelete: (state: CampaignState) => boolean,
  ): Promise<'deleted' | 'kept' | 'failed'> {
    return this.whileMarked(id, async () => {
      const result = await this.command<'deleted' | 'kept'>(
        '[CampaignsService.delete]:',
        async () => {
          await this.campaignsLoader.refresh(id);
          const campaign = this.campaignsStore.getEntity(id);
          if (!campaign) return 'deleted';
          if (!mayDelete(campaign.state)) return 'kept';
          await this.remove(id);
          return 'deleted';
        },
      );
      if (!result) await this.campaignsLoader.readUntilKnown(id);
      return result ?? 'failed';
    });
  }

  /** Starts, resumes or pauses the campaign, unless another operation on it still runs. */
  async setState(id: string, operation: CampaignOperationType): Promise<void> {
    // The second half of a double click comes before the button is locked.
    if (this.campaignsStore.getValue().loadingById[id]) return;
    await this.whileMarked(id, async () => {
      await this.command('[CampaignsService.setState]:', () =>
        this.campaignsApiService.setState(id, operation),
      );
      // Also after a failure: a colleague may have been faster, or only the answer was lost.
      await this.campaignsLoader.readUntilKnown(id);
    });
  }

  /** Loads all campaigns again as soon as no other change runs. */
  refresh(): Promise<void> {
    return this.read('[CampaignsService.refresh]:', () => this.readAll());
  }

  /** Like `refresh`, but only logs a failure, since the user has asked for nothing. */
  async refreshQuietly(): Promise<void> {
    try {
      await this.readAll();
    } catch (error) {
      console.error('[CampaignsService.refreshQuietly]:', toLoggedError(error));
    }
  }

  /** Updates the campaigns that a user works on. */
  refreshByUser(userGuid: string): Promise<void> {
    return this.read('[CampaignsService.refreshByUser]:', async () => {
      const items = await this.campaignsApiService.getCampaignsForUser(
        userGuid,
        activeCampaignStates,
      );
      transaction(() => items.forEach(({ id, name }) => this.campaignsStore.update(id, { name })));
      const isWorkedOn = ({ agents, state }: Campaign) =>
        agents.includes(userGuid) && activeCampaignStates.includes(state);
      const known = this.campaignsStore.getAll().filter(isWorkedOn);
      const { added, removed } = diffByKey(known.map(toId), items.map(toId));
      await this.readByIds([...added, ...removed]);
    });
  }

  refreshByIds(ids: string[]): Promise<void> {
    return this.read('[CampaignsService.refreshByIds]:', () => this.readByIds(ids));
  }

  /** Saves the list of area codes that the campaign's numbers don't cover. */
  async downloadPresenceReport(id: string): Promise<void> {
    const report = await this.command('[CampaignsService.downloadPresenceReport]:', () =>
      this.campaignsApiService.getPresenceReport(id),
    );
    if (report) this.fileLoader.downloadBlob(report.blob, report);
  }

  private async remove(id: string): Promise<void> {
    const archive = async () =>
      this.campaignsStore.archive([await this.campaignsApiService.delete(id)]);
    const isGone = async () => {
      await this.campaignsLoader.refresh(id);
      return !this.campaignsStore.getEntity(id);
    };
    await sendOrFind(archive, isGone);
  }

  private async readAll(): Promise<void> {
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
    const isUnchanged = (id: string) => this.campaignsStore.getEntity(id) === before[id];
    const campaigns = await this.campaignsApiService.getAll();
    this.campaignsStore.put(campaigns.filter(({ id }) => isUnchanged(id)));
    // Most of them were deleted.
    const missing = difference(Object.keys(before), campaigns.map(toId));
    await this.readByIds(missing.filter(isUnchanged));
  }

  private async readByIds(ids: string[]): Promise<void> {
    if (ids.length === 0) return;
    const { general, archived } = await this.campaignsApiService.getByIds(ids);
    const unknown = difference(ids, [...general, ...archived].map(toId));
    transaction(() => {
      this.campaignsStore.put(general);
      this.campaignsStore.archive(archived);
      this.campaignsStore.remove(unknown);
    });
  }

  /** A failure becomes the error of the store. */
  private async read(logTag: string, run: () => Promise<void>): Promise<void> {
    this.campaignsStore.setError(null);
    try {
      await run();
    } catch (error) {
      console.error(logTag, toLoggedError(error));
      this.campaignsStore.setError(error);
    }
  }

  /** Returns undefined after a failure. */
  private async command<Answer>(
    logTag: string,
    run: () => Promise<Answer>,
  ): Promise<Answer | undefined> {
    try {
      return await run();
    } catch (error) {
      console.error(logTag, toLoggedError(error));
      this._failures$.next(error);
      return undefined;
    }
  }

  private async whileMarked<Result>(id: string, run: () => Promise<Result>): Promise<Result> {
    this.campaignsLoader.stopReading(id);
    this.campaignsStore.setLoadingById(id, true);
    try {
      return await run();
    } finally {
      this.campaignsStore.setLoadingById(id, false);
    }
  }
}

const toId = ({ id }: { id: string }) => id;
