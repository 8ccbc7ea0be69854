/*
 * Defines the two local presence requests as an abstract class and implements them over HTTP. Both
 * post the business numbers to an address below the record list's score. One request returns the
 * calculated score, and the other returns a file.
 */
import { Service } from '@angular/core';
import { authorized, type RestAddress, RestApiService } from '@core/http/rest-api.service';
import { type FileResponse, toFileResponse } from '@core/utils/response-utils.model';
import type { LocalPresenceScore } from './local-presence.model';

/**
 * An abstract class rather than an interface, because it also serves as the injection token and so
 * must exist at runtime.
 */
export abstract class LocalPresenceApiService {
  abstract calculateLocalPresence(
    listId: string,
    businessNumbers: readonly string[],
  ): Promise<LocalPresenceScore>;
  /** Returns a file with the area codes that the phone numbers don't cover. */
  abstract reportLocalPresence(
    listId: string,
    businessNumbers: readonly string[],
    campaignName: string,
  ): Promise<FileResponse | undefined>;
}

/**
 * For list 'a' and operation 'report', the parts after the API name are a, local-presence, score,
 * report.
 */
const toAddress = (listId: string, operation: string): RestAddress => [
  'recordListsApiUrl',
  listId,
  'local-presence',
  'score',
  operation,
];

@Service({ autoProvided: false })
export class HttpLocalPresenceApiService extends RestApiService implements LocalPresenceApiService {
  protected readonly serviceLogName = 'LocalPresenceApiService';

  calculateLocalPresence(
    listId: string,
    businessNumbers: readonly string[],
  ): Promise<LocalPresenceScore> {
    const body = { businessNumbers };
    return this.send('calculateLocalPresence', 'POST', toAddress(listId, 'calculate'), { body });
  }

  async reportLocalPresence(
    listId: string,
    businessNumbers: readonly string[],
    campaignName: string,
  ): Promise<FileResponse | undefined> {
    // Passes the whole response to toFileResponse instead of only the body. The const assertion
    // keeps the literal types by which HttpClient selects the overload for blobs.
    const options = { ...authorized, observe: 'response', responseType: 'blob' } as const;
    const response = await this.sendTo('reportLocalPresence', toAddress(listId, 'report'), (url) =>
      this.$http.post(url, { businessNumbers, campaignName }, options),
    );
    return toFileResponse(response);
  }
}
