import { inject, Service } from '@angular/core';
import { HttpErrorResponse } from '@angular/common/http';
import { toLoggedError } from '@core/http/logged-error.model';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { BaseQueryEntity } from '@core/store/base-query-entity';
import { whenLoaded } from '@core/store/when-loaded';
import { includes } from '@core/utils/array-utils.model';
import { isDefined } from '@core/utils/value-utils.model';
import { filterTruthy } from '@core/utils/stream-operators.model';
import {
  combineLatest,
  filter,
  firstValueFrom,
  map,
  type Observable,
  of,
  switchMap,
  take,
} from 'rxjs';
import {
  type Disposition,
  isAgentDisposition,
  type SystemDispositionId,
} from '../dispositions/disposition.model';
import { DispositionsQuery } from '../dispositions/dispositions.query';
import { EMPTY_GUID } from '../interactions/request.model';
import { toNotesKey } from './campaign-notes.service';
import { sortDispositions } from './campaign-rules.model';
import type { ArchivedCampaign, Campaign, CampaignMode } from './campaign.model';
import { CampaignsApiService } from './campaigns-api.service';
import { CampaignsInitializer } from './campaigns-initializer';
import { CampaignsLoader } from './campaigns-loader';
import { type CampaignsState, CampaignsStore } from './campaigns.store';

@Service()
export class CampaignsQuery extends BaseQueryEntity<Campaign, CampaignsState> {
  private readonly campaignsApiService = inject(CampaignsApiService);
  private readonly loader = inject(CampaignsLoader);
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly dispositionsQuery = inject(DispositionsQuery);

  readonly runningCampaigns$ = this.selectAll({ filterBy: ({ state }) => state === 'Running' });

  constructor() {
    const initializer = inject(CampaignsInitializer);
    super(inject(CampaignsStore), (options) => initializer.init(options));
  }

  /** Resolves when all campaign data is loaded. Throws if loading fails. */
  async whenComplete(): Promise<void> {
    if (this.getValue().firstLoad === 'failed') await this.reload();
    const firstLoadResult = await firstValueFrom(
      this.select('firstLoad').pipe(filter((firstLoad) => firstLoad !== 'running')),
    );
    if (firstLoadResult === 'failed') {
      throw this.getValue().error ?? new Error('campaigns are missing');
    }
  }

  /** Delays the values of `selection$` until the campaigns are loaded. */
  withLoading<Value>(selection$: Observable<Value>): Observable<Value> {
    return whenLoaded(this, selection$);
  }

  /**
   * Emits the campaign, or undefined if the store doesn't contain it. If `options` is passed, waits
   * until the campaigns are loaded. If `preventReload` is false, also requests a missing campaign
   * from the backend.
   */
  override selectEntity(
    id: string | null | undefined,
    options?: { preventReload: boolean },
  ): Observable<Campaign | undefined>;
  override selectEntity<Value>(
    id: string,
    project: (campaign: Campaign) => Value,
  ): Observable<Value | undefined>;
  override selectEntity(
    predicate: (campaign: Campaign) => boolean,
  ): Observable<Campaign | undefined>;
  override selectEntity(
    idOrPredicate: string | null | undefined | ((campaign: Campaign) => boolean),
    optionsOrProject?: { preventReload: boolean } | ((campaign: Campaign) => unknown),
  ): Observable<unknown> {
    if (typeof idOrPredicate === 'function') return super.selectEntity(idOrPredicate);
    const id = idOrPredicate;
    if (!id || id === EMPTY_GUID) return of(undefined);
    if (typeof optionsOrProject === 'function') return super.selectEntity(id, optionsOrProject);
    const campaign$ = super.selectEntity(id);
    if (!optionsOrProject) return campaign$;
    return this.waitForCampaign(id, optionsOrProject).pipe(switchMap(() => campaign$));
  }

  /**
   * Emits once, after the campaigns have loaded or failed to load. Unless `preventReload` is true,
   * first requests the campaign if it is missing from the store.
   */
  private waitForCampaign(
    id: string,
    { preventReload }: { preventReload: boolean },
  ): Observable<void> {
    const hasLoadEnded$ = this.select(({ loading, error }) => !loading || !!error);
    return hasLoadEnded$.pipe(
      filterTruthy(),
      take(1),
      switchMap(async () => {
        const isInStore = this.hasEntity(id) || !!this.getValue().archived[id];
        if (!isInStore && !preventReload) await this.loader.reload(id);
      }),
    );
  }

  selectArchived(): Observable<readonly ArchivedCampaign[]> {
    return this.select('archived').pipe(map((archived) => Object.values(archived)));
  }

  selectArchivedEntity(id: string): Observable<ArchivedCampaign | undefined> {
    return this.select(({ archived }) => archived[id]);
  }

  selectLoadingById(id: string): Observable<boolean> {
    return this.select(({ loading, loadingById }) => loading || !!loadingById[id]);
  }

  selectSystemDispositionsByMode(mode: CampaignMode): Observable<readonly SystemDispositionId[]> {
    return this.select((state) => state.configurableSystemDispositionsByMode[mode]);
  }

  /** Emits the dispositions that can have a retry rule in campaigns with this mode. */
  selectDispositionsByMode(mode: CampaignMode): Observable<readonly Disposition[]> {
    return combineLatest([
      this.selectSystemDispositionsByMode(mode),
      this.dispositionsQuery.selectConfigurable(),
    ]).pipe(
      map(([systemIds, dispositions]) => {
        const isOffered = (disposition: Disposition) =>
          isAgentDisposition(disposition) || includes(systemIds, disposition.id);
        return sortDispositions(dispositions.filter(isOffered));
      }),
    );
  }

  /**
   * Emits the newest note about the client with these numbers, or null. If the notes can't be
   * loaded, emits the error as a value, because an error notification would end the stream. If
   * campaign notes are switched off for the tenant, the stream fails.
   */
  selectNotes(phones: string | readonly string[]): Observable<string | null | Error> {
    const phoneList = typeof phones === 'string' ? [phones] : phones;
    const noteKeys = phoneList.map(toNotesKey);
    const storedNote$ = this.select(({ notes }) =>
      findNewest(noteKeys.map((key) => notes[key]).filter(isDefined)),
    );
    return this.configStateQuery.selectInstanceSettings().pipe(
      switchMap(({ campaignNotesEnabled }) => {
        if (!campaignNotesEnabled) {
          throw new Error('Campaigns Notes are not enabled for the tenant');
        }
        return storedNote$;
      }),
      switchMap((storedNote) => (storedNote ? of(storedNote.value) : this.loadNotes(phoneList))),
    );
  }

  private async loadNotes(phones: readonly string[]): Promise<string | null | Error> {
    try {
      const attributes = await this.campaignsApiService.getAttributes(phones);
      return findNewest(attributes)?.campaignNotes ?? null;
    } catch (error) {
      console.error('[CampaignsQuery.loadNotes]:', toLoggedError(error));
      if (error instanceof HttpErrorResponse) return new Error(JSON.stringify(error.error));
      return error instanceof Error ? error : new Error('unknown error');
    }
  }
}

function findNewest<Item extends { date: string }>(items: readonly Item[]): Item | undefined {
  return items.toSorted((a, b) => Date.parse(b.date) - Date.parse(a.date))[0];
}
