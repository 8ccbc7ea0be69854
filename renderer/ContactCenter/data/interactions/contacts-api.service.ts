/*
 * Searches, edits, exports and imports clients over HTTP. The abstract class is the contract that
 * callers can inject, and the HTTP class must be registered for it explicitly. Search answers are
 * mapped to interactions here, while creating, changing or deleting clients and channels returns
 * the backend's change set unmapped, so applying it is left to the caller. Most requests go
 * through `send`; those that need a special URL, the complete response or cancellation build their
 * own request inside `sendTo`.
 */
import type { HttpResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { authorized, type RestAddress, RestApiService } from '@core/http/rest-api.service';
import { memoizePromise } from '@core/utils/async-utils.model';
import { fromEvent, NEVER, takeUntil } from 'rxjs';
import type {
  ChannelOperationAnswer,
  ContactOperationAnswer,
  ContactsAnswer,
} from './contacts-api.model';
import type { Interaction, InteractionChannel } from './interaction.model';
import { InteractionsMapperService } from './interactions-mapper.service';

/** `phone` may contain several numbers, separated by commas. */
export type ContactsSearch = {
  phone: string;
  includeApiSearch?: boolean;
  page?: number;
  pageSize?: number;
};

/** Changes to a client. Missing fields keep their values. */
export type ContactPatch = { firstName?: string; lastName?: string; comment?: string | null };

export abstract class ContactsApiService {
  /** Caches the result of each search for 10 seconds. */
  abstract search(search: ContactsSearch): Promise<Interaction[]>;
  abstract createContact(
    firstName: string | undefined,
    lastName: string | undefined,
    phone: string | undefined,
  ): Promise<ContactOperationAnswer>;
  abstract patchContact(id: string, body: ContactPatch): Promise<ContactOperationAnswer>;
  abstract deleteContact(id: string): Promise<ContactOperationAnswer>;
  abstract addChannel(id: string, channel: InteractionChannel): Promise<ChannelOperationAnswer>;
  abstract patchChannel(id: string, channel: InteractionChannel): Promise<ChannelOperationAnswer>;
  abstract deleteChannel(id: string, channelId: string): Promise<ChannelOperationAnswer>;
  abstract markAsRead(id: string): Promise<void>;
  /** The body of the response is CSV text. */
  abstract exportContacts(): Promise<HttpResponse<string>>;
  /**
   * The backend refuses a file with more clients than the account allows. With `force`, it imports
   * as many of them as the account allows.
   */
  abstract importContacts(
    file: File,
    force?: boolean,
    signal?: AbortSignal,
  ): Promise<HttpResponse<string>>;
  abstract undoImportContacts(tag: string): Promise<unknown>;
}

/**
 * The name of a configured URL, not a piece of the path. It has to be the first part of each
 * address.
 */
const endpoint = 'getContactsCcUrl';
/**
 * Asks for the complete response, because the status and headers of an import carry its result.
 * `as const` keeps the literal types, which `HttpClient` needs to infer `HttpResponse<string>`.
 * Without the text type, Angular would try to parse the CSV as JSON.
 */
const textResponse = { ...authorized, observe: 'response', responseType: 'text' } as const;

/**
 * Leaves out empty values, so a change sent with this body can't clear a phone number or an email:
 * `{ phone: '', labels: [] }` becomes `{ labels: [] }`. The empty array stays because it is
 * truthy.
 */
const toChannelBody = ({ phone, email, labels }: InteractionChannel) => ({
  ...(phone && { phone }),
  ...(email && { email }),
  ...(labels ? { labels } : {}),
});

@Service({ autoProvided: false })
export class HttpContactsApiService extends RestApiService implements ContactsApiService {
  protected readonly serviceLogName = 'ContactsApiService';
  private readonly interactionsMapper = inject(InteractionsMapperService);

  /**
   * The mapping is part of the cached work, so repeating a search within this time skips both the
   * request and the mapping.
   */
  @memoizePromise({ ttlInSec: 10 })
  async search(params: ContactsSearch): Promise<Interaction[]> {
    const answer = await this.send<ContactsAnswer>('search', 'GET', [endpoint], { params });
    return this.interactionsMapper.mapFromApi(answer);
  }

  createContact(
    firstName: string | undefined,
    lastName: string | undefined,
    phone: string | undefined,
  ): Promise<ContactOperationAnswer> {
    // The property names start with capitals here, unlike those in `patchContact`. JSON leaves out
    // undefined values, so a client with only a phone number is sent as `InitialPhoneNumber`
    // alone.
    const body = { FirstName: firstName, LastName: lastName, InitialPhoneNumber: phone };
    return this.send('createContact', 'POST', [endpoint], { body });
  }

  /**
   * JSON drops `undefined` but keeps `null`, so `comment: null` reaches the backend, while a
   * missing comment isn't sent at all.
   */
  patchContact(id: string, body: ContactPatch): Promise<ContactOperationAnswer> {
    return this.send('patchContact', 'PATCH', [endpoint, id], { body });
  }

  deleteContact(id: string): Promise<ContactOperationAnswer> {
    return this.send('deleteContact', 'DELETE', [endpoint, id]);
  }

  addChannel(id: string, channel: InteractionChannel): Promise<ChannelOperationAnswer> {
    // Unlike the backend's other URLs, this URL must end with a slash.
    return this.sendTo('addChannel', [endpoint, id, 'channels'], (url) =>
      this.$http.post<ChannelOperationAnswer>(`${url}/`, toChannelBody(channel), authorized),
    );
  }

  patchChannel(id: string, channel: InteractionChannel): Promise<ChannelOperationAnswer> {
    const address: RestAddress = [endpoint, id, 'channels', channel.channelId ?? ''];
    return this.send('patchChannel', 'PATCH', address, { body: toChannelBody(channel) });
  }

  deleteChannel(id: string, channelId: string): Promise<ChannelOperationAnswer> {
    return this.send('deleteChannel', 'DELETE', [endpoint, id, 'channels', channelId]);
  }

  markAsRead(id: string): Promise<void> {
    return this.send('markAsRead', 'POST', [endpoint, id, 'readMessage'], { body: {} });
  }

  exportContacts(): Promise<HttpResponse<string>> {
    return this.sendTo('exportContacts', [endpoint, 'export', 'csv'], (url) =>
      this.$http.get(url, textResponse),
    );
  }

  importContacts(file: File, force = false, signal?: AbortSignal): Promise<HttpResponse<string>> {
    const body = new FormData();
    body.append('file', file, file.name);
    // The offset is in minutes and is negative east of Greenwich: UTC+2 gives -120.
    const params = { tzoffset: new Date().getTimezoneOffset(), force };
    // Without a signal, `NEVER` emits nothing, so the import simply runs to its end.
    const abort$ = signal ? fromEvent(signal, 'abort') : NEVER;
    // On abort, `takeUntil` unsubscribes from the request, which makes `HttpClient` cancel it. The
    // observable then completes without a response.
    return this.sendTo('importContacts', [endpoint, 'import'], (url) =>
      this.$http.post(url, body, { ...textResponse, params }).pipe(takeUntil(abort$)),
    );
  }

  undoImportContacts(tag: string): Promise<unknown> {
    return this.send('undoImportContacts', 'DELETE', [endpoint, 'bytag'], { params: { tag } });
  }
}
