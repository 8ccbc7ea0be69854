/*
 * Loads pages of interactions and the changes to clients over HTTP, and maps the answers to
 * `Interaction` objects. The tab methods all go through `getTabPage`, which shares a request that
 * is in flight, and then `requestTabPage`, which sends it. `getClientsDiff` bypasses both: it
 * walks through the pages of another endpoint and separates deleted contacts from updated ones.
 * The only state is the map of requests in flight, whose entries last until their request settles.
 */
import { inject, Service } from '@angular/core';
import { type RestAddress, RestApiService } from '@core/http/rest-api.service';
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
  /** When the page was requested (`performance.now()`). */
  requestedAt: number;
};

/** Only calls and messages between these times are loaded. */
export type TimeRange = { earliest?: Date; latest?: Date };

/**
 * Both lists come from the same answers, split by `state`. Deleted clients are reduced to their
 * ids.
 */
export type ClientsChanges = { updated: Interaction[]; deleted: string[] };

export const CLIENTS_PAGE_SIZE = 1000;
/**
 * Bounds the loop in `getClientsDiff` if every page comes back full: at most 1000 pages of 1000
 * contacts.
 */
const MAX_CHANGES_PAGES = 1000;

/**
 * An abstract class instead of an interface, because it also serves as the injection token at run
 * time.
 */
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

type PageParams = Record<string, Date | number | undefined>;

@Service({ autoProvided: false })
export class HttpInteractionsApiService extends RestApiService implements InteractionsApiService {
  protected readonly serviceLogName = 'InteractionsApiService';
  private readonly interactionsMapper = inject(InteractionsMapperService);
  /**
   * Keyed by tab and page number, for example `Colleagues 2`.
   */
  private readonly requestsInFlight = new Map<string, Promise<InteractionsPage>>();

  getUnanswered(pageSize: number, range?: TimeRange): Promise<InteractionsPage> {
    return this.getTabPage('getUnanswered', 'Unanswered', { pageSize, ...range });
  }

  getRecent(pageSize: number, range?: TimeRange): Promise<InteractionsPage> {
    return this.getTabPage('getRecent', 'Recent', { pageSize, ...range });
  }

  getRecentWithInternal(pageSize: number, range?: TimeRange): Promise<InteractionsPage> {
    return this.getTabPage('getRecentWithInternal', 'RecentWithInternal', { pageSize, ...range });
  }

  getClients(pageNumber: number, pageSize = CLIENTS_PAGE_SIZE): Promise<InteractionsPage> {
    return this.getTabPage('getClients', 'Clients', { pageSize, pageNumber });
  }

  getColleagues(pageSize: number, pageNumber: number): Promise<InteractionsPage> {
    return this.getTabPage('getColleagues', 'Colleagues', { pageSize, pageNumber });
  }

  /**
   * Requests the pages one after another, because only the length of a page tells whether another
   * follows. With 2500 changes it sends three requests (1000, 1000, 500); with exactly 1000 it
   * sends a second one that comes back empty. If one request fails, the whole call rejects and the
   * pages gathered so far are dropped.
   */
  async getClientsDiff(updatedSince: string): Promise<ClientsChanges> {
    const changedContacts: ContactApiModel[] = [];
    for (let page = 1; page <= MAX_CHANGES_PAGES; page += 1) {
      const params = { updatedSince, pageSize: CLIENTS_PAGE_SIZE, page };
      const address: RestAddress = ['getContactsCcUrl'];
      const answer = await this.send<ContactsAnswer>('getClientsDiff', 'GET', address, { params });
      const pageContacts = answer.data?.contacts ?? [];
      changedContacts.push(...pageContacts);
      // Counts the raw contacts. After mapping, a full page with one unreadable contact would look
      // like the last one.
      const isLastPage = pageContacts.length < CLIENTS_PAGE_SIZE;
      if (isLastPage) break;
    }
    const [deleted, updated] = partition(changedContacts, ({ state }) => state === 'deleted');
    return {
      updated: this.interactionsMapper.mapContacts(updated),
      deleted: mapRecords(deleted, mapId, { getIdForLog: ({ contactId }) => contactId }),
    };
  }

  async waitForLoading(): Promise<void> {
    // `allSettled` doesn't reject, so a failed page doesn't end the wait for the others. Requests
    // that start after this call are not awaited.
    await Promise.allSettled(this.requestsInFlight.values());
  }

  /**
   * Loads a page of a tab. If a request with the same tab and page number is in flight, reuses this
   * request, even if its time range differs. `methodName` is for the log.
   */
  private getTabPage(
    methodName: string,
    tab: InteractionsTab,
    pageParams: PageParams,
  ): Promise<InteractionsPage> {
    // Tabs without page numbers get a key such as `Recent undefined`, so they have one request in
    // flight at most. The page size is not part of the key either.
    const requestKey = `${tab} ${pageParams['pageNumber']}`;
    const requestInFlight = this.requestsInFlight.get(requestKey);
    if (requestInFlight) return requestInFlight;
    const newRequest = this.requestTabPage(methodName, tab, pageParams);
    const removeRequest = () => this.requestsInFlight.delete(requestKey);
    // Passing the handler for both outcomes lets the next call send a new request after a failure.
    // It also keeps this derived promise from rejecting unhandled, as one from `finally` would.
    // Callers still receive the error through `newRequest`.
    newRequest.then(removeRequest, removeRequest);
    this.requestsInFlight.set(requestKey, newRequest);
    return newRequest;
  }

  private async requestTabPage(
    methodName: string,
    tab: InteractionsTab,
    pageParams: PageParams,
  ): Promise<InteractionsPage> {
    // Taken before sending, so that changes made while the request is under way count as later
    // than the page.
    const requestedAt = performance.now();
    const params: Record<string, string | number> = { tab };
    for (const [key, value] of Object.entries(pageParams)) {
      // Leaves out undefined values, and also 0: page number 0 is sent as no `pageNumber` at all.
      // A `Date` is an object and therefore truthy, so even `new Date(0)` is sent.
      if (value) params[key] = value instanceof Date ? value.toISOString() : value;
    }
    const address: RestAddress = ['getInteractionsUrl'];
    const answer = await this.send<ContactsAnswer>(methodName, 'GET', address, { params });
    return {
      interactions: this.interactionsMapper.mapFromApi(answer),
      size: answer.data?.contacts?.length ?? 0,
      requestedAt,
    };
  }
}
