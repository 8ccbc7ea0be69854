import { inject, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import type { Observable } from 'rxjs';
import { ListFilesService } from '../list-files/list-files.service';
import { createListFile, type ListFile } from '../list-files/list-import.model';
import { TdncApiService } from './tdnc-api.service';
import { tdncImportRules, type TdncList, type TdncUploadResult } from './tdnc-list.model';
import { TdncStore } from './tdnc.store';

/** Brings files of numbers that must not be called to the backend, and back. */
@Service()
export class TdncService extends ListFilesService<TdncList> {
  protected readonly api = inject(TdncApiService);
  protected readonly store = inject(TdncStore);
  protected readonly rules = tdncImportRules;
  protected readonly logName = 'TdncService';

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

  /** Nothing when the list can't be had. */
  async getTdncFile(listId: string): Promise<ListFile | null> {
    try {
      return createListFile(await this.api.getList(listId));
    } catch (error) {
      console.error('[TdncService.getTdncFile]:', listId, toLoggedError(error));
      return null;
    }
  }

  /** Answers whether the list is gone. */
  deleteTdnc(listId: string): Promise<boolean> {
    return this.remove(listId);
  }

  /** Reads the lists again. Until their first load has ended there is nothing to refresh. */
  async refresh(): Promise<void> {
    const { cached, loading } = this.store.getValue();
    if (cached || !loading) await this.reload();
  }

  protected reload(): Promise<boolean> {
    return this.store.load();
  }
}
