import { HttpErrorResponse } from '@angular/common/http';
import { Service } from '@angular/core';
import { type RestAddress, RestApiService } from '@core/http/rest-api.service';
import { addMilliseconds } from '@core/utils/date-utils.model';
import {
  type CommunicationApiRequest,
  type CommunicationRequest,
  mapRequestFromApi,
} from './communication-request.model';

/** Selects calls and messages by their guids, or the newest page of them within a time range. */
export type HistoryOptions = { guids?: readonly string[]; earliest?: string; latest?: string };

/** If `errorCode` is set, the backend has refused the change. */
export type RequestChangeAnswer = { errorCode?: string } | null;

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
const Type = 'Call,Message';
const headers = { 'Content-Type': 'text/plain' };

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
    return this.getCommunications(
      guids
        ? { guids: guids.join() }
        : { Type, ...(numbers && { Phone: numbers.join() }), ...toDateBounds(bounds) },
    );
  }

  getColleagueCommunications(
    userGuid: string,
    { guids, ...bounds }: HistoryOptions,
  ): Promise<CommunicationRequest[]> {
    return this.getCommunications({
      Type,
      Origin: 'Internal',
      UserId: userGuid,
      ...toDateBounds(bounds),
      ...(guids && { guids: guids.join() }),
    });
  }

  async checkRequestAccess(requestGuid: string): Promise<boolean> {
    try {
      await this.send('checkRequestAccess', 'GET', [endpoint, requestGuid]);
      return true;
    } catch (error) {
      if (error instanceof HttpErrorResponse && error.status === 403) return false;
      throw error;
    }
  }

  checkIfRequestsExist(numbers: string | readonly string[]): Promise<boolean> {
    const params = { Type, Phone: [numbers].flat().join() };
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
    return (answer.requests ?? []).map(mapRequestFromApi);
  }
}

function toDateBounds({ earliest, latest }: HistoryOptions): Record<string, string> {
  const shift = (text: string, ms: number) => addMilliseconds(new Date(text), ms).toISOString();
  return {
    ...(earliest && { earliest: shift(earliest, 1) }),
    ...(latest && { latest: shift(latest, -1) }),
  };
}
