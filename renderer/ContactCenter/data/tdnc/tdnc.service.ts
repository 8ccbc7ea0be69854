/*
 * Supplies the API, store and import rules of the do-not-call list to the inherited import and
 * removal. The three upload methods differ only in the operation and list id that they hand to
 * `importFile`. Reloads go through the query.
 */
import { inject, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import type { Observable } from 'rxjs';
import { ListFilesService } from '../list-files/list-files.service';
import { createListFile, type ListFile } from '../list-files/list-import.model';
import { TdncApiService } from './tdnc-api.service';
import { tdncImportRules, type TdncList, type TdncUploadResult } from './tdnc-list.model';
import { TdncQuery } from './tdnc.query';
import { TdncStore } from './tdnc.store';

/** Imports, exports and deletes the tenant's do-not-call list. */
@Service()
export class TdncService extends ListFilesService<TdncList> {
  protected readonly api = inject(TdncApiService);
  protected readonly store = inject(TdncStore);
  protected readonly rules = tdncImportRules;
  protected readonly logName = 'TdncService';
  private readonly tdncQuery = inject(TdncQuery);

  uploadTdncRecords(file: File, breakOnLinesLimit = false): Observable<TdncUploadResult> {
    return this.importFile({ operation: 'create', listId: '', file, breakOnLinesLimit });
  }

  appendTdncRecords(
    listId: string,
    file: File,
    breakOnLinesLimit = false,
  ): Observable<TdncUploadResult> {
    return this.importFile({ operation: 'append', listId, file, breakOnLinesLimit });
  }

  replaceTdncRecords(
    listId: string,
    file: File,
    breakOnLinesLimit = false,
  ): Observable<TdncUploadResult> {
    return this.importFile({ operation: 'replace', listId, file, breakOnLinesLimit });
  }

  /** Returns null if the list can't be loaded. */
  async getTdncFile(listId: string): Promise<ListFile | null> {
    try {
      // `createListFile` runs inside the `try` too, so its errors are also logged and turned into
      // null.
      return createListFile(await this.api.getList(listId));
    } catch (error) {
      console.error('[TdncService.getTdncFile]:', listId, toLoggedError(error));
      return null;
    }
  }

  /** Returns whether the list was deleted. */
  deleteTdnc(listId: string): Promise<boolean> {
    return this.remove(listId);
  }

  /** Reloads the lists, unless their first load hasn't finished yet. */
  async refresh(): Promise<void> {
    const { cached, loading } = this.store.getValue();
    // `loading` alone isn't enough: it is also set during a later reload, when `cached` is true,
    // and then a refresh still goes ahead.
    const isFirstLoadPending = loading && !cached;
    if (!isFirstLoadPending) await this.reload();
  }

  /**
   * The query was constructed with the function that loads the store, so reloading through it
   * fills the same store that `refresh` inspects.
   */
  protected reload(): Promise<void> {
    return this.tdncQuery.reload();
  }
}
