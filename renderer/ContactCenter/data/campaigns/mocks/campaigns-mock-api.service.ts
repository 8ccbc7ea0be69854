/*
 * Stands in for the campaigns API with a list kept in memory, so the campaign screens work without
 * a server. The first call that needs the list creates it from existing users, and `answerAfter`
 * makes such calls wait for this as well as for a simulated delay. Changes replace the array and
 * the changed campaign instead of modifying them, and last as long as the service instance.
 * `createCampaignMocks` puts the class in place of the real API when the environment asks for it.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { inject, type Provider, Service } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import type { RendererEnvironment } from '@core/environment/environment.model';
import { sleep } from '@core/utils/async-utils.model';
import { getRandomInt } from '@core/utils/number-utils.model';
import { firstValueFrom } from 'rxjs';
import {
  type DispositionResultCode,
  SystemDispositionId,
} from '../../dispositions/disposition.model';
import { UsersQuery } from '../../users/users.query';
import type {
  ArchivedCampaign,
  Campaign,
  CampaignMode,
  CampaignOperationType,
  CampaignState,
} from '../campaign.model';
import {
  type CampaignAttributes,
  CampaignsApiService,
  type CampaignsByIds,
  type CampaignSession,
  type CampaignUserItem,
  type DefaultAssignments,
} from '../campaigns-api.service';
import { createMockCampaign, createMockCampaigns } from './mock-campaigns';

/**
 * `satisfies` checks the values against `DispositionResultCode` but keeps their literal types.
 */
const { Final, Retry } = { Final: 'Final', Retry: 'Retry' } satisfies Record<
  string,
  DispositionResultCode
>;
/**
 * Uses the same error type as a real request, so callers that treat a 404 as "deleted" work
 * unchanged.
 */
const notFound = () => new HttpErrorResponse({ status: 404 });

/**
 * Not provided automatically, so it is used only where `createCampaignMocks` lists it.
 */
@Service({ autoProvided: false })
export class CampaignsMockApiService implements CampaignsApiService {
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly usersQuery = inject(UsersQuery);

  /**
   * Empty until `init` has finished, so methods must await `answerAfter` before they read it.
   */
  private store: Campaign[] = [];
  /**
   * Shared by all calls. A failed initialization is kept too, so later calls reject with the same
   * error.
   */
  private initialization?: Promise<void>;

  async getAll(): Promise<Campaign[]> {
    await this.answerAfter(2000);
    // A copy, so a caller that sorts or changes the array doesn't affect the store.
    return [...this.store];
  }

  async getOne(id: string): Promise<Campaign> {
    await this.answerAfter(1000);
    return this.findCampaign(id);
  }

  /**
   * Ids that aren't found are left out of both lists. `CampaignsService.reloadByIds` then removes
   * those campaigns from its store.
   */
  async getByIds(ids: string[]): Promise<CampaignsByIds> {
    await this.answerAfter(0);
    return { general: this.store.filter(({ id }) => ids.includes(id)), archived: [] };
  }

  /**
   * Doesn't use the store, so it needs no initialization. Campaigns removed with `delete` don't
   * appear here.
   */
  async getArchived(): Promise<ArchivedCampaign[]> {
    await sleep(1000);
    const whenArchived = new Date().toISOString();
    return [{ id: 'deleted', name: 'Some deleted campaign', mode: 'Preview', whenArchived }];
  }

  async getCampaignsForUser(
    userGuid: string,
    states?: readonly CampaignState[],
  ): Promise<CampaignUserItem[]> {
    await this.answerAfter(1000);
    // Without `states`, campaigns in any state match. With an empty array none do, because
    // `includes` then returns false and the fallback isn't used.
    return this.store.filter(
      ({ agents, state }) => agents.includes(userGuid) && (states?.includes(state) ?? true),
    );
  }

  async getSession(_campaignId: string, sessionId: string): Promise<CampaignSession> {
    await this.answerAfter(1000);
    if (sessionId !== 'campaign-session-1') throw notFound();
    // The person is random, so two calls for the same session return different names.
    const faker = await loadFaker();
    return {
      id: sessionId,
      firstName: faker.person.firstName(),
      middleName: '',
      lastName: faker.person.lastName(),
      phoneNumbers: [faker.phone.number({ style: 'international' })],
      notes: '',
    };
  }

  async create(): Promise<Campaign> {
    await this.answerAfter(2000);
    const createdBy = await firstValueFrom(this.configStateQuery.$userGuid);
    const campaign = createMockCampaign(
      String(getRandomInt(0, 1_000_000)),
      await this.getTimezone(),
      createdBy,
    );
    // Reads the store after the last `await`, so changes made in the meantime aren't lost.
    this.store = [campaign, ...this.store];
    return campaign;
  }

  async update(campaign: Campaign): Promise<CampaignState> {
    await this.answerAfter(2000);
    // Returns the state that the caller sent, since the given fields override the stored ones.
    // Throws a 404 if the campaign is gone.
    return this.change(campaign.id, campaign).state;
  }

  async delete(id: string): Promise<ArchivedCampaign> {
    await this.answerAfter(2000);
    // Comes before the removal because the answer needs the name and mode. Deleting the same
    // campaign twice gives a 404.
    const { name, mode } = this.findCampaign(id);
    this.store = this.store.filter((campaign) => campaign.id !== id);
    return { id, name, mode, whenArchived: new Date().toISOString() };
  }

  /** Always sets the state to "Running", regardless of the operation. */
  async setState(id: string, _operation: CampaignOperationType): Promise<void> {
    // No delay, but still waits until the campaigns exist.
    await this.answerAfter(0);
    this.change(id, { state: 'Running' });
  }

  async getDispositionsByMode(_mode: CampaignMode): Promise<SystemDispositionId[]> {
    await sleep(1000);
    const { agentAbandoned, agentBusy, invalidNumber, contactNoAnswer } = SystemDispositionId;
    return [agentAbandoned, agentBusy, invalidNumber, contactNoAnswer];
  }

  async getDefaultAssignments(): Promise<DefaultAssignments> {
    await sleep(1000);
    return {
      [SystemDispositionId.contactAbandoned]: Retry,
      [SystemDispositionId.agentAbandoned]: Retry,
      [SystemDispositionId.invalidNumber]: Final,
      [SystemDispositionId.answeringMachine]: Final,
      [SystemDispositionId.antispamBlocked]: Final,
    };
  }

  async getPresenceReport(): Promise<undefined> {
    // Without a report, `downloadPresenceReport` skips the download.
    return undefined;
  }

  async getAttributes(phones: readonly string[]): Promise<CampaignAttributes[]> {
    // Runs both at once, so the import counts towards the 800 ms.
    const [faker] = await Promise.all([loadFaker(), sleep(800)]);
    return phones.map(() => ({
      date: faker.date.past().toISOString(),
      campaignNotes: faker.lorem.paragraphs(),
    }));
  }

  private findCampaign(id: string): Campaign {
    const campaign = this.store.find((campaign) => campaign.id === id);
    if (!campaign) throw notFound();
    return campaign;
  }

  /**
   * Merges into a new object, so campaigns handed out earlier don't change. The position in the
   * list stays the same.
   */
  private change(id: string, changes: Partial<Campaign>): Campaign {
    const changedCampaign = { ...this.findCampaign(id), ...changes };
    this.store = this.store.map((campaign) => (campaign.id === id ? changedCampaign : campaign));
    return changedCampaign;
  }

  private async answerAfter(delayMs: number): Promise<void> {
    // Takes as long as the slower of the two: with a delay of 2000 ms and an initialization of 300
    // ms, the answer comes after 2000 ms. `??=` stores the promise at once, so calls made at the
    // same time share one `init`.
    await Promise.all([sleep(delayMs), (this.initialization ??= this.init())]);
  }

  /** Creates campaigns whose agents are the tenant's real users. */
  private async init(): Promise<void> {
    // Waits for the first list of users. If that list is empty, initialization fails, as there
    // would be no agents to assign.
    const users = await firstValueFrom(this.usersQuery.selectAllExistingUsers());
    if (!users.length) throw new Error('users not found');
    const guids = users.map(({ userGuid }) => userGuid);
    this.store = createMockCampaigns(guids, await this.getTimezone());
  }

  private getTimezone(): Promise<string> {
    return firstValueFrom(this.configStateQuery.selectUserTimezone());
  }
}

/**
 * Imported on demand, so the library is loaded only when a mock needs random data.
 */
const loadFaker = async () => (await import('@faker-js/faker/locale/en')).faker;

/**
 * Returns no providers if `powerDialer` is missing or mocks are off, which leaves the existing
 * provider of `CampaignsApiService` in effect.
 */
export const createCampaignMocks = (powerDialer: RendererEnvironment['powerDialer']): Provider[] =>
  powerDialer?.useMocks
    ? [{ provide: CampaignsApiService, useClass: CampaignsMockApiService }]
    : [];
