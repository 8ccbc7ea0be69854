import { inject, Service } from '@angular/core';
import { RestApiService } from '@core/http/rest-api.service';
import { partition } from '@core/utils/array-utils.model';
import type { IsoText } from '@core/utils/iso-text.model';
import type { ContactApiModel, ContactsAnswer } from './contacts-api.model';
import type { Interaction } from './interaction.model';
import { mapId, mapRecords } from './interactions-mapper.model';
import { InteractionsMapperService } from './interactions-mapper.service';
import type { InteractionsTab } from './interactions-tab.model';

export type InteractionsPage = {
  interactions: Interaction[];
  /**
   * The number of contacts in the response, including those that couldn't be mapped. If it is
   * smaller than the page size, this is the last page.
   */
  size: number;
  /** When the page was requested, by `performance.now()`. */
  requestedAt: number;
};

/** Only calls and messages between these times are loaded. */
export type TimeRange = { earliest?: Date; latest?: Date };

export type ClientsChanges = { updated: Interaction[]; deleted: string[] };

export const CLIENTS_PAGE_SIZE = 1000;
const MAX_CHANGES_PAGES = 1000;

export abstract class InteractionsApiService {
  abstract getUnanswered(pageSize: number, range?: TimeRange): Promise<InteractionsPage>;
  abstract getRecent(pageSize: number, range?: TimeRange): Promise<InteractionsPage>;
  abstract getRecentWithInternal(pageSize: number, range?: TimeRange): Promise<InteractionsPage>;
  /** Page numbers start at 1. */
  abstract getClients(pageNumber: number, pageSize?: number): Promise<InteractionsPage>;
  abstract getColleagues(pageSize: number, pageNumber: number): Promise<InteractionsPage>;
  abstract getClientsDiff(updatedSince: IsoText): Promise<ClientsChanges>;
  /** Resolves when all pages that are being loaded have arrived or failed. */
  abstract waitForLoading(): Promise<void>;
}

type TabParams = Record<string, Date | number | undefined>;

@Service({ autoProvided: false })
export class HttpInteractionsApiService extends RestApiService implements InteractionsApiService {
  protected readonly serviceLogName = 'InteractionsApiService';
  private readonly interactionsMapper = inject(InteractionsMapperService);
  private readonly requests = new Map<string, Promise<InteractionsPage>>();

  getUnanswered(pageSize: number, range?: TimeRange): Promise<InteractionsPage> {
    return this.getTab('getUnanswered', 'Unanswered', { pageSize, ...range });
  }

  getRecent(pageSize: number, range?: TimeRange): Promise<InteractionsPage> {
    return this.getTab('getRecent', 'Recent', { pageSize, ...range });
  }

  getRecentWithInternal(pageSize: number, range?: TimeRange): Promise<InteractionsPage> {
    return this.getTab('getRecentWithInternal', 'RecentWithInternal', { pageSize, ...range });
  }

  getClients(pageNumber: number, pageSize = CLIENTS_PAGE_SIZE): Promise<InteractionsPage> {
    return this.getTab('getClients', 'Clients', { pageSize, pageNumber });
  }

  getColleagues(pageSize: number, pageNumber: number): Promise<InteractionsPage> {
    return this.getTab('getColleagues', 'Colleagues', { pageSize, pageNumber });
  }

  async getClientsDiff(updatedSince: string): Promise<ClientsChanges> {
    const contacts: ContactApiModel[] = [];
    for (let page = 1; page <= MAX_CHANGES_PAGES; page += 1) {
      const params = { updatedSince, pageSize: CLIENTS_PAGE_SIZE, page };
      const answer = await this.send<ContactsAnswer>(
        'getClientsDiff',
        'GET',
        ['getContactsCcUrl'],
        {
          params,
        },
      );
      const changed = answer.data?.contacts ?? [];
      contacts.push(...changed);
      if (changed.length < CLIENTS_PAGE_SIZE) break;
    }
    const [deleted, updated] = partition(contacts, ({ state }) => state === 'deleted');
    return {
      updated: this.interactionsMapper.mapContacts(updated),
      deleted: mapRecords(deleted, ({ contactId }) => contactId, mapId),
    };
  }

  async waitForLoading(): Promise<void> {
    await Promise.allSettled(this.requests.values());
  }

  /**
   * Loads a page of a tab. If a page with this number is already being loaded for the tab, returns
   * that page, even if `values` differ.
   */
  private getTab(name: string, tab: InteractionsTab, values: TabParams): Promise<InteractionsPage> {
    const key = `${tab} ${values['pageNumber']}`;
    const requestInFlight = this.requests.get(key);
    if (requestInFlight) return requestInFlight;
    const request = this.requestTab(name, tab, values);
    const forgetRequest = () => this.requests.delete(key);
    request.then(forgetRequest, forgetRequest);
    this.requests.set(key, request);
    return request;
  }

  private async requestTab(
    name: string,
    tab: InteractionsTab,
    values: TabParams,
  ): Promise<InteractionsPage> {
    const requestedAt = performance.now();
    const params: Record<string, string | number> = { tab };
    for (const [key, value] of Object.entries(values)) {
      if (value) params[key] = value instanceof Date ? value.toISOString() : value;
    }
    const answer = await this.send<ContactsAnswer>(name, 'GET', ['getInteractionsUrl'], { params });
    return {
      interactions: this.interactionsMapper.mapFromApi(answer),
      size: answer.data?.contacts?.length ?? 0,
      requestedAt,
    };
  }
}
