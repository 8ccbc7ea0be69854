import { HttpErrorResponse } from '@angular/common/http';
import { toLoggedError } from '@core/http/logged-error.model';
import type { BaseEntityStore } from '@core/store/base-entity-store';
import { map, type Observable, tap } from 'rxjs';
import type { ListFilesApiService } from './list-files-api.service';
import {
  type ListImport,
  type ListImportRules,
  type ListUploadResult,
  mapImportAnswer,
} from './list-import.model';

/** Imports and deletes lists of phone numbers, and updates the store. */
export abstract class ListFilesService<List extends { id: string }> {
  protected abstract readonly api: ListFilesApiService<List>;
  protected abstract readonly store: BaseEntityStore<List>;
  protected abstract readonly rules: ListImportRules;
  /** The class name for the log, written out since the release build shortens it. */
  protected abstract readonly logName: string;

  /** Loads all lists again. */
  protected abstract reload(): Promise<unknown>;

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

  /** Emits one result, also for a refusal. Unsubscribing cancels the import. */
  protected importFile(request: ListImport): Observable<ListUploadResult> {
    return this.api.importFile(request).pipe(
      map((answer) => {
        const { status, importedAmount, wrongAmount } = answer;
        const counts = { importedAmount, wrongAmount };
        console.log(`[${this.logName}.importFile]:`, request.operation, status, counts);
        return mapImportAnswer(answer, request, this.rules);
      }),
      tap(({ createdId, errors }) => {
        if (createdId !== undefined || errors?.changedMeanwhile) void this.reload();
        if (createdId !== undefined) this.store.setActive(createdId);
      }),
    );
  }

  /** Returns whether the list was deleted, by whomever. */
  protected async remove(listId: string): Promise<boolean> {
    try {
      if (!(await this.api.deleteList(listId))) return false;
    } catch (error) {
      console.error(`[${this.logName}.remove]:`, listId, toLoggedError(error));
      const isGone = error instanceof HttpErrorResponse && error.status === 404;
      if (!isGone) return false;
      void this.reload(); // whoever was faster may have made another list since
    }
    this.store.remove(listId);
    return true;
  }
}
