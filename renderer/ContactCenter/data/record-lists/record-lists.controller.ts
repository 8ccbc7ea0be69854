/*
 * Fits record lists into the shared list-file service. The fields hand the base class its api,
 * store, rules and log name, and `importRecords` prepares the arguments for its `importFile`.
 * Create, append and replace differ only in the operation and the list id. As the spec shows,
 * subscribing sends the request, unsubscribing cancels it, and the lists are reloaded after a
 * create, a lost upload or an undo.
 */
import { inject, Service } from '@angular/core';
import type { Observable } from 'rxjs';
import { ListFilesService } from '../list-files/list-files.service';
import type { ListFile, ListImport } from '../list-files/list-import.model';
import {
  createRecordListFile,
  mapColumnMatches,
  NEW_LIST_ID,
  type RecordList,
  type RecordListColumnMatch,
  type RecordListColumnMetadata,
  recordListImportRules,
  type RecordListUploadResult,
} from './record-list.model';
import { RecordListsApiService } from './record-lists-api.service';
import { RecordListsService } from './record-lists.service';
import { RecordListsStore } from './record-lists.store';

/**
 * Matches the parameters of `importRecords` after `operation`, so append and replace can spread it
 * unchanged. If the flag is left out, the default of `importRecords` applies.
 */
type FileForList = [
  listId: string,
  file: File,
  matches: readonly RecordListColumnMatch[],
  breakOnLinesLimit?: boolean,
];

/** Imports, exports and deletes record lists. */
@Service()
export class RecordListsController extends ListFilesService<RecordList> {
  protected readonly api = inject(RecordListsApiService);
  protected readonly store = inject(RecordListsStore);
  protected readonly rules = recordListImportRules;
  protected readonly logName = 'RecordListsController';
  private readonly recordListsService = inject(RecordListsService);

  /** Suggests what each column of the file contains. */
  parseRecords(file: File): Observable<RecordListColumnMetadata[]> {
    return this.api.parseRecords(file);
  }

  /** Creates a record list from a file. `matches` says what each column of the file contains. */
  uploadRecords(
    file: File,
    matches: readonly RecordListColumnMatch[],
    breakOnLinesLimit = false,
  ): Observable<RecordListUploadResult> {
    // A new list has no id yet, so `NEW_LIST_ID` is passed. In the spec the real id comes back in
    // the `X-CREATED-ID` header and is emitted as `createdId`.
    return this.importRecords('create', NEW_LIST_ID, file, matches, breakOnLinesLimit);
  }

  appendRecords(...args: FileForList): Observable<RecordListUploadResult> {
    return this.importRecords('append', ...args);
  }

  replaceRecords(...args: FileForList): Observable<RecordListUploadResult> {
    return this.importRecords('replace', ...args);
  }

  /**
   * Asks the backend for the list instead of reading the store, so the list needn't be loaded.
   */
  async getListFile(listId: string): Promise<ListFile> {
    return createRecordListFile(await this.api.getList(listId));
  }

  /** Returns whether the list was deleted. A list that a campaign uses can't be deleted. */
  deleteList(listId: string): Promise<boolean> {
    return this.remove(listId);
  }

  /**
   * Goes through the service instead of `store.load`, because the service's reload skips the
   * loading indication.
   */
  protected reload(): Promise<void> {
    return this.recordListsService.reload();
  }

  private importRecords(
    operation: ListImport['operation'],
    listId: string,
    file: File,
    matches: readonly RecordListColumnMatch[],
    breakOnLinesLimit = false,
  ): Observable<RecordListUploadResult> {
    const columns = mapColumnMatches(matches);
    return this.importFile({ operation, listId, file, columns, breakOnLinesLimit });
  }
}
