/*
 * Turns campaign operations into HTTP requests and converts the answers to the types that the rest
 * of the data layer uses. Callers depend on the abstract class, and the HTTP class implements it
 * with the request helpers inherited from `RestApiService`. Records of existing campaigns are
 * mapped with the user's timezone, so those reads also wait for the configuration, while deleted
 * campaigns are mapped without it. Single campaigns, sessions and phone attributes are cached
 * briefly, and everything else goes to the backend on each call.
 */
import { Service } from '@angular/core';
import { authorized, type RestAddress, RestApiService } from '@core/http/rest-api.service';
import { difference } from '@core/utils/array-utils.model';
import { memoizePromise } from '@core/utils/async-utils.model';
import { type FileResponse, toFileResponse } from '@core/utils/response-utils.model';
import { firstValueFrom } from 'rxjs';
import {
  type DispositionResultCode,
  parseSystemDispositionId,
  type SystemDispositionId,
} from '../dispositions/disposition.model';
import { mapArchivedCampaign, mapCampaignFromApi, mapCampaignToApi } from './campaign-mapper.model';
import type {
  ArchivedCampaign,
  ArchivedCampaignApiRecord,
  Campaign,
  CampaignApiRecord,
  CampaignMode,
  CampaignOperationType,
  CampaignState,
} from './campaign.model';

export type CampaignUserItem = { id: string; name: string };

/** A client on a campaign's record list. */
export type CampaignSession = {
  id: string;
  firstName: string;
  middleName: string;
  lastName: string;
  phoneNumbers: string[];
  /** All notes in one string. `splitCampaignNotes` separates them. */
  notes: string;
};

/** A campaign's notes about a phone number. */
export type CampaignAttributes = { date: string; campaignNotes: string };

/**
 * `general` holds the existing campaigns and `archived` the deleted ones. A requested id that is
 * in neither list wasn't found.
 */
export type CampaignsByIds = { general: Campaign[]; archived: ArchivedCampaign[] };

/** The default retry rules for system dispositions. Campaigns can override them. */
export type DefaultAssignments = Partial<Record<SystemDispositionId, DispositionResultCode>>;

/**
 * Being a class and not an interface, it still exists at runtime and can serve as the injection
 * token for the consumers.
 */
export abstract class CampaignsApiService {
  abstract getAll(): Promise<Campaign[]>;
  /** The campaign is cached for a few seconds. `force` ignores the cache. */
  abstract getOne(id: string, options?: { force: boolean }): Promise<Campaign>;
  /** Leaves out campaigns that the backend can't find. */
  abstract getByIds(ids: string[]): Promise<CampaignsByIds>;
  abstract getArchived(): Promise<ArchivedCampaign[]>;
  abstract getCampaignsForUser(
    userGuid: string,
    states?: readonly CampaignState[],
  ): Promise<CampaignUserItem[]>;
  abstract getSession(campaignId: string, sessionId: string): Promise<CampaignSession>;
  abstract create(): Promise<Campaign>;
  /** Returns the campaign's new state. */
  abstract update(campaign: Campaign): Promise<CampaignState>;
  abstract delete(id: string): Promise<ArchivedCampaign>;
  abstract setState(id: string, operation: CampaignOperationType): Promise<void>;
  abstract getDispositionsByMode(mode: CampaignMode): Promise<SystemDispositionId[]>;
  abstract getDefaultAssignments(): Promise<DefaultAssignments>;
  /** Returns a file that lists the area codes that the campaign's numbers don't cover. */
  abstract getPresenceReport(id: string): Promise<FileResponse | undefined>;
  abstract getAttributes(phones: readonly string[]): Promise<CampaignAttributes[]>;
}

/**
 * The backend wraps its campaign lists in an object, so callers unpack `items` first.
 */
type ItemsAnswer<Item> = { items: Item[] };
/**
 * The page size that `getAll`, `getByIds` and `getArchived` ask for in their single request.
 */
const pageSize = 1000;
const toAddress = (...path: string[]): RestAddress => ['getCampaignsApiUrl', 'campaigns', ...path];

/**
 * With `autoProvided` off, the class must be listed in the providers before it can be injected, as
 * the spec does.
 */
@Service({ autoProvided: false })
export class HttpCampaignsApiService extends RestApiService implements CampaignsApiService {
  protected readonly serviceLogName = 'CampaignsApiService';

  async getAll(): Promise<Campaign[]> {
    const params = { PageSize: pageSize, CalcLocalPresenceScore: true };
    const { items } = await this.send<ItemsAnswer<CampaignApiRecord>>(
      'getAll',
      'GET',
      toAddress(),
      { params },
    );
    return this.mapCampaigns(items);
  }

  /**
   * The default applies only when the options are left out. A forced read goes around the cache
   * without renewing it, so an unforced call shortly afterwards can still return the older cached
   * campaign.
   */
  getOne(id: string, { force } = { force: false }): Promise<Campaign> {
    return force ? this.loadOne(id) : this.loadOneRecently(id);
  }

  async getByIds(ids: string[]): Promise<CampaignsByIds> {
    // No ids means nothing to look up, so neither request is sent.
    if (ids.length === 0) return { general: [], archived: [] };
    const body = { pageSize, ids };
    // An id alone doesn't tell whether its campaign has been deleted, so both collections are
    // searched with the same body at the same time. If one request fails, the whole call fails and
    // the other answer is dropped.
    const [{ items: campaigns }, { items: archivedCampaigns }] = await Promise.all([
      this.send<ItemsAnswer<CampaignApiRecord>>('getByIds', 'POST', toAddress('query'), { body }),
      this.send<ItemsAnswer<ArchivedCampaignApiRecord>>(
        'getByIds',
        'POST',
        toAddress('deleted', 'query'),
        { body },
      ),
    ]);
    const general = await this.mapCampaigns(campaigns);
    const archived = archivedCampaigns.map(mapArchivedCampaign);
    // Missing ids are only logged, and the caller still gets everything that was found. For 'a',
    // 'b' and 'c' with 'a' existing and 'b' deleted, the warning names 'c'.
    const missingIds = difference(
      ids,
      [...general, ...archived].map(({ id }) => id),
    );
    if (missingIds.length > 0) {
      console.warn(
        `[CampaignsApiService.getByIds]: ${missingIds.length} campaign(s) has/have not been found:`,
        missingIds.join(', '),
      );
    }
    return { general, archived };
  }

  async getArchived(): Promise<ArchivedCampaign[]> {
    const { items } = await this.send<ItemsAnswer<ArchivedCampaignApiRecord>>(
      'getArchived',
      'GET',
      toAddress('deleted'),
      { params: { PageSize: pageSize } },
    );
    return items.map(mapArchivedCampaign);
  }

  async getCampaignsForUser(
    userGuid: string,
    states?: readonly CampaignState[],
  ): Promise<CampaignUserItem[]> {
    // These states are taken out before the request: 'Running' and 'Preparing' are sent as just
    // 'Running'. If the caller passes no states, the parameter is omitted altogether.
    const unsupportedStates: CampaignState[] = ['Preparing'];
    const params: Record<string, string> = states
      ? { states: difference(states, unsupportedStates).join() }
      : {};
    const { items } = await this.send<ItemsAnswer<{ campaignId: string; uniqueName: string }>>(
      'getCampaignsForUser',
      'GET',
      toAddress('user', userGuid),
      { params },
    );
    return items.map(({ campaignId, uniqueName }) => ({ id: campaignId, name: uniqueName }));
  }

  /**
   * Repeated calls for the same session within 60 seconds share one answer, so a change to the
   * notes can take that long to show up here.
   */
  @memoizePromise({ ttlInSec: 60 })
  getSession(campaignId: string, sessionId: string): Promise<CampaignSession> {
    return this.send('getSession', 'GET', toAddress(campaignId, 'session', sessionId));
  }

  async create(): Promise<Campaign> {
    // A new campaign starts as a draft in preview mode with local presence switched on. The other
    // fields of the result come from the backend's answer.
    const body = {
      campaignMode: 'Preview',
      state: 'Draft',
      generalSettings: { localPresence: true },
    };
    const { campaign } = await this.send<{ campaign: CampaignApiRecord }>(
      'create',
      'POST',
      toAddress(),
      { body },
    );
    return this.mapCampaign(campaign);
  }

  /**
   * Sends the whole campaign but reads only `state` from the answer. The caller has to combine
   * that state with the campaign it already holds.
   */
  async update(campaign: Campaign): Promise<CampaignState> {
    const body = mapCampaignToApi(campaign);
    const { state } = await this.send<Pick<Campaign, 'state'>>(
      'update',
      'PUT',
      toAddress(campaign.id),
      { body },
    );
    return state;
  }

  async delete(id: string): Promise<ArchivedCampaign> {
    const record = await this.send<ArchivedCampaignApiRecord>('delete', 'DELETE', toAddress(id));
    // The argument comes last in the spread, so the result carries the id that the caller deleted,
    // whatever id the mapped record has.
    return { ...mapArchivedCampaign(record), id };
  }

  /**
   * Sends the operation to perform, not the state to reach. The promise resolves without a value,
   * so the caller must read the campaign again to learn its state.
   */
  async setState(id: string, operation: CampaignOperationType): Promise<void> {
    await this.send('setState', 'PUT', toAddress(id, 'state'), { body: { operation } });
  }

  /**
   * The address is written out because this resource lies beside `campaigns`, not below it. Ids
   * may arrive as numbers or strings, and parsing gives both the same form.
   */
  async getDispositionsByMode(mode: CampaignMode): Promise<SystemDispositionId[]> {
    const dispositions = await this.send<{ id: number | string }[]>(
      'getDispositionsByMode',
      'GET',
      ['getCampaignsApiUrl', 'dispositions', 'system'],
      { params: { mode } },
    );
    return dispositions.map(({ id }) => parseSystemDispositionId(id));
  }

  async getDefaultAssignments(): Promise<DefaultAssignments> {
    const results = await this.send<
      Record<string, DispositionResultCode | { resultCode: DispositionResultCode }>
    >('getDefaultAssignments', 'GET', toAddress('defaults', 'disposition-results'));
    // A result is either the code itself or an object around it. `{ 7: 'Final', 13: { resultCode:
    // 'Retry' } }` becomes `{ 7: 'Final', 13: 'Retry' }`.
    return Object.fromEntries(
      Object.entries(results).map(([id, result]) => [
        parseSystemDispositionId(id),
        typeof result === 'string' ? result : result.resultCode,
      ]),
    );
  }

  async getPresenceReport(id: string): Promise<FileResponse | undefined> {
    // `observe: 'response'` keeps the headers along with the body, and 'blob' keeps the body from
    // being parsed as JSON. `as const` preserves the literal types by which TypeScript picks the
    // matching overload of `get`.
    const options = { ...authorized, observe: 'response', responseType: 'blob' } as const;
    const response = await this.sendTo(
      'getPresenceReport',
      toAddress(id, 'local-presence', 'score', 'report'),
      (url) => this.$http.get(url, options),
    );
    return toFileResponse(response);
  }

  @memoizePromise({ ttlInSec: 60 })
  getAttributes(phones: readonly string[]): Promise<CampaignAttributes[]> {
    // All numbers go into one comma-separated parameter. The answer isn't sorted here, so a caller
    // that wants the newest note has to pick it by date.
    const params = { phones: phones.join() };
    const address: RestAddress = ['getCampaignsApiUrl', 'campaignAttributes'];
    return this.send('getAttributes', 'GET', address, { params });
  }

  /**
   * A method of its own, so that the cache covers only unforced reads and `getOne` can call
   * `loadOne` directly for forced ones.
   */
  @memoizePromise({ ttlInSec: 10 })
  private loadOneRecently(id: string): Promise<Campaign> {
    return this.loadOne(id);
  }

  private async loadOne(id: string): Promise<Campaign> {
    // The same flag as in `getAll`, so a campaign that is read again is requested with its score
    // too.
    const params = { CalcLocalPresenceScore: true };
    return this.mapCampaign(await this.send('getOne', 'GET', toAddress(id), { params }));
  }

  private async mapCampaign(record: CampaignApiRecord): Promise<Campaign> {
    return mapCampaignFromApi(record, await this.getTimezone());
  }

  private async mapCampaigns(records: CampaignApiRecord[]): Promise<Campaign[]> {
    // Read once before the loop, so all campaigns of one answer are mapped with the same timezone.
    const timezone = await this.getTimezone();
    return records.map((record) => mapCampaignFromApi(record, timezone));
  }

  /**
   * Takes the first timezone emitted and then unsubscribes. A later change affects only later
   * reads, and campaigns that are already mapped keep the former timezone.
   */
  private getTimezone(): Promise<string> {
    return firstValueFrom(this.configQuery.selectUserTimezone());
  }
}
