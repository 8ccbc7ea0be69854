/*
 * Turns history queries and changes to single calls or messages into requests to one REST
 * endpoint. Both history queries build flat query parameters and hand them to one private method,
 * which sends them and maps the returned records to the model. Changes to notes and voicemails
 * pass the backend's answer on unmapped, while the access check turns the HTTP outcome into a
 * boolean. No method relies on an earlier call to another.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { Service } from '@angular/core';
import { type RestAddress, RestApiService } from '@core/http/rest-api.service';
import { addMilliseconds } from '@core/utils/date-utils.model';
import {
  type CommunicationApiRequest,
  type CommunicationRequest,
  mapRequestFromApi,
} from './communication-request.model';

/** Selects calls and messages by guid, or the newest page of the time range. */
export type HistoryOptions = { guids?: readonly string[]; earliest?: string; latest?: string };

/** If `errorCode` is set, the backend has refused the change. */
export type RequestChangeAnswer = { errorCode?: string } | null;

/**
 * A class rather than an interface, because callers inject it as a token and interfaces don't
 * exist at run time.
 */
export abstract class CommunicationsApiService {
  abstract getClientCommunications(
    options: HistoryOptions & { numbers?: readonly string[] },
  ): Promise<CommunicationRequest[]>;
  abstract getColleagueCommunications(
    userGuid: string,
    options: HistoryOptions,
  ): Promise<CommunicationRequest[]>;
  /** Returns whether the user may see the text, files and recording of the call or message. */
  abstract checkRequestAccess(requestGuid: string): Promise<boolean>;
  abstract checkIfRequestsExist(numbers: string | readonly string[]): Promise<boolean>;
  abstract saveRequestComment(requestGuid: string, text: string): Promise<RequestChangeAnswer>;
  abstract deleteRequestComment(requestGuid: string): Promise<RequestChangeAnswer>;
  /** Deletes the voicemail and its transcription. The call itself stays in the history. */
  abstract deleteRequestRecord(requestGuid: string): Promise<RequestChangeAnswer>;
}

const endpoint = 'getCommunicationThreadUrl';
const callsAndMessages = 'Call,Message';
const headers = { 'Content-Type': 'text/plain' };

/**
 * Isn't provided automatically, so a provider has to bind it to the abstract class.
 */
@Service({ autoProvided: false })
export class HttpCommunicationsApiService
  extends RestApiService
  implements CommunicationsApiService
{
  protected readonly serviceLogName = 'CommunicationsApiService';

  getClientCommunications({
    guids,
    numbers,
    ...bounds
  }: HistoryOptions & { numbers?: readonly string[] }): Promise<CommunicationRequest[]> {
    // Guids replace the other filters: numbers and time bounds are dropped. An empty array is
    // truthy and also ends up here, so `guids` must be undefined to get a page.
    if (guids) return this.getCommunications({ guids: guids.join() });
    return this.getCommunications({
      Type: callsAndMessages,
      ...(numbers && { Phone: numbers.join() }),
      ...toExclusiveBounds(bounds),
    });
  }

  getColleagueCommunications(
    userGuid: string,
    { guids, ...bounds }: HistoryOptions,
  ): Promise<CommunicationRequest[]> {
    // Unlike in the client query, guids are sent in addition to the colleague and time filters.
    return this.getCommunications({
      Type: callsAndMessages,
      Origin: 'Internal',
      UserId: userGuid,
      ...toExclusiveBounds(bounds),
      ...(guids && { guids: guids.join() }),
    });
  }

  async checkRequestAccess(requestGuid: string): Promise<boolean> {
    try {
      await this.send('checkRequestAccess', 'GET', [endpoint, requestGuid]);
      return true;
    } catch (error) {
      // Only a 403 means "no access". Other failures are rethrown, so that a lost connection isn't
      // mistaken for a denial.
      if (error instanceof HttpErrorResponse && error.status === 403) return false;
      throw error;
    }
  }

  checkIfRequestsExist(numbers: string | readonly string[]): Promise<boolean> {
    // Accepts one number or several: '12' becomes '12', and ['12', '34'] becomes '12,34'.
    const params = { Type: callsAndMessages, Phone: [numbers].flat().join() };
    return this.send('checkIfRequestsExist', 'GET', [endpoint, 'exist'], { params });
  }

  saveRequestComment(requestGuid: string, body: string): Promise<RequestChangeAnswer> {
    const options = { body, headers };
    return this.send('saveRequestComment', 'POST', [endpoint, requestGuid, 'comment'], options);
  }

  deleteRequestComment(requestGuid: string): Promise<RequestChangeAnswer> {
    const address: RestAddress = [endpoint, requestGuid, 'comment'];
    return this.send('deleteRequestComment', 'DELETE', address, { headers });
  }

  deleteRequestRecord(requestGuid: string): Promise<RequestChangeAnswer> {
    const params = { requestIds: requestGuid, removeText: true };
    return this.send('deleteRequestRecord', 'DELETE', [endpoint, 'voicemails'], {
      params,
      headers,
    });
  }

  private async getCommunications(params: Record<string, string>): Promise<CommunicationRequest[]> {
    const answer = await this.send<{ requests?: CommunicationApiRequest[] }>(
      'getCommunications',
      'GET',
      [endpoint],
      { params },
    );
    // A missing list counts as an empty page, which `CommunicationsLoader` takes as the end of the
    // history.
    return (answer.requests ?? []).map(mapRequestFromApi);
  }
}

/**
 * Narrows the time range by a millisecond at both ends. Otherwise, the backend would return the
 * calls and messages at the bounds again.
 */
function toExclusiveBounds({ earliest, latest }: HistoryOptions): Record<string, string> {
  // A missing bound is left out, which leaves the range open at that end.
  const bounds: Record<string, string> = {};
  if (earliest) bounds['earliest'] = addMilliseconds(new Date(earliest), 1).toISOString();
  // With `latest` at 10:00:00.000Z, the query asks for 09:59:59.999Z, so the oldest request of the
  // previous page isn't repeated.
  if (latest) bounds['latest'] = addMilliseconds(new Date(latest), -1).toISOString();
  return bounds;
}
