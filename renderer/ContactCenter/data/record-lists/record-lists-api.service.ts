/*
 * Defines the backend calls for record lists on top of the shared list-file calls. The abstract
 * class is the injection token that the controller, service and store ask for, and the HTTP class
 * is what the spec binds to it. Both paths start with the `endpoint` key, which stands for the
 * configured base address.
 */
import { Service } from '@angular/core';
import { authorized } from '@core/http/rest-api.service';
import { memoizePromise } from '@core/utils/async-utils.model';
import type { Observable } from 'rxjs';
import {
  createFileForm,
  HttpListFilesApiService,
  ListFilesApiService,
} from '../list-files/list-files-api.service';
import type { RecordList, RecordListColumnMetadata, RecordListUsage } from './record-list.model';

export abstract class RecordListsApiService extends ListFilesApiService<RecordList> {
  abstract getUsage(): Promise<RecordListUsage>;
  /** Suggests what each column of the file contains. */
  abstract parseRecords(file: File): Observable<RecordListColumnMetadata[]>;
}

type UsageAnswer = { usings: { recordListId: string; usedInCampaigns: string[] }[] };

/**
 * With `autoProvided: false`, injecting the abstract class works only after a provider binds it,
 * as the spec does with `useClass`.
 */
@Service({ autoProvided: false })
export class HttpRecordListsApiService
  extends HttpListFilesApiService<RecordList>
  implements RecordListsApiService
{
  protected readonly serviceLogName = 'RecordListsApiService';
  protected readonly endpoint = 'recordListsApiUrl';

  /**
   * A reload within ten seconds can pair fresh lists with the earlier usage answer.
   */
  @memoizePromise({ ttlInSec: 10 })
  async getUsage(): Promise<RecordListUsage> {
    const { usings } = await this.send<UsageAnswer>('getUsage', 'GET', [this.endpoint, 'usings']);
    // `[{ recordListId: 'old', usedInCampaigns: ['spring'] }]` becomes `{ old: ['spring'] }`. A
    // list missing from the answer gets no key, and of two entries with the same id the later one
    // wins.
    return Object.fromEntries(
      usings.map(({ recordListId, usedInCampaigns }) => [recordListId, usedInCampaigns]),
    );
  }

  parseRecords(file: File): Observable<RecordListColumnMetadata[]> {
    return this.createRequest('parseRecords', [this.endpoint, 'mapping', 'resolve'], (url) =>
      this.$http.post<RecordListColumnMetadata[]>(url, createFileForm(file), authorized),
    );
  }
}
