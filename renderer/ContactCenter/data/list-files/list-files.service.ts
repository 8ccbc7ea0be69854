import { HttpErrorResponse } from '@angular/common/http';
import { toLoggedError } from '@core/http/logged-error.model';
import type { BaseEntityStore } from '@core/store/base-entity-store';
import { loadAgainIfStoreChanged } from '@core/store/run-load';
import { finalize, type Observable, of, switchMap, tap } from 'rxjs';
import type { ListFilesApiService } from './list-files-api.service';
import {
  findGrownList,
  type GrownList,
  isOutcomeKnown,
  isReadable,
  type ListImport,
  type ListImportRules,
  type ListUploadResult,
  mapImportAnswer,
  toFileKey,
} from './list-import.model';

/** Imports and deletes lists of phone numbers, and updates the store. */
export abstract class ListFilesService<
  List extends { id: string; validLines: number; name?: string },
> {
  protected abstract readonly api: ListFilesApiService<List>;
  protected abstract readonly store: BaseEntityStore<List>;
  protected abstract readonly rules: ListImportRules;
  /**
   * The class name for the log. It is written out because the release build shortens class names.
   */
  protected abstract readonly logName: string;

  /** The lists as they were before an import with an unknown outcome, by file key. */
  private readonly listsBeforeUncertainImport = new Map<string, readonly List[]>();

  protected abstract reload(): Promise<unknown>;

  /** Whether an earlier import of this file has an unknown outcome. */
  isUncertain(file: File): boolean {
    return this.listsBeforeUncertainImport.has(toFileKey(file));
  }

  /**
   * Call this after an import whose response was lost. Reloads the lists, and returns the list that
   * probably contains the new lines.
   */
  async findGrownList(
    request: Pick<ListImport, 'operation' | 'listId' | 'file'>,
  ): Promise<GrownList | undefined> {
    const previousLists = this.listsBeforeUncertainImport.get(toFileKey(request.file)) ?? [];
    this.store.set(await loadAgainIfStoreChanged(this.store, () => this.api.getAll()));
    return findGrownList(request, previousLists, this.store.getAll());
  }

  /** Returns whether the import was found and undone. */
  async undoImportRecords(tag: string): Promise<boolean> {
    if (!tag) return false;
    try {
      await this.api.undoImportRecords(tag);
    } catch (error) {
      console.error(`[${this.logName}.undoImportRecords]:`, toLoggedError(error));
      return false;
    }
    await this.reload();
    return true;
  }

  /** Emits one result, even if the import is refused. Unsubscribing cancels the import. */
  protected importFile(request: ListImport): Observable<ListUploadResult> {
    const fileKey = toFileKey(request.file);
    const listsBeforeImport = this.store.getAll();
    let importResult: ListUploadResult | undefined;
    return this.api.importFile(request).pipe(
      tap(({ status, importedAmount, wrongAmount }) => {
        const counts = { importedAmount, wrongAmount };
        console.log(`[${this.logName}.importFile]:`, request.operation, status, counts);
      }),
      switchMap((answer) => {
        const result = mapImportAnswer(answer, request, this.rules);
        // Status 0 means a lost connection, or that the browser can no longer read the file.
        const hasNoResponse = answer.status === 0;
        return hasNoResponse ? this.markIfFileChanged(request.file, result) : of(result);
      }),
      tap((result) => {
        importResult = result;
        this.showImportedList(result, fileKey);
      }),
      finalize(() => {
        if (isOutcomeKnown(importResult)) return;
        this.listsBeforeUncertainImport.set(fileKey, listsBeforeImport);
        void this.reload();
      }),
    );
  }

  private async markIfFileChanged(file: File, result: ListUploadResult): Promise<ListUploadResult> {
    return (await isReadable(file)) ? result : { ...result, errors: { fileChanged: true } };
  }

  private showImportedList({ createdId, errors }: ListUploadResult, fileKey: string): void {
    if (createdId !== undefined) {
      this.listsBeforeUncertainImport.delete(fileKey);
      void this.reload();
      this.store.setActive(createdId);
    } else if (errors?.changedMeanwhile) {
      void this.reload();
    }
  }

  /** Returns true if the list no longer exists, even if a colleague deleted it. */
  protected async remove(listId: string): Promise<boolean> {
    try {
      if (!(await this.api.deleteList(listId))) return false;
    } catch (error) {
      console.error(`[${this.logName}.remove]:`, listId, toLoggedError(error));
      const wasDeletedByColleague = error instanceof HttpErrorResponse && error.status === 404;
      if (!wasDeletedByColleague) return false;
      void this.reload(); // The colleague may have created a new list
    }
    this.store.remove(listId);
    return true;
  }
}
