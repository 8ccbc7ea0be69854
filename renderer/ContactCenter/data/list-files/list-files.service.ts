import { HttpErrorResponse } from '@angular/common/http';
import { toLoggedError } from '@core/http/logged-error.model';
import type { BaseEntityStore } from '@core/store/base-entity-store';
import { loadUntilUnchanged } from '@core/store/run-load';
import { finalize, map, type Observable, of, switchMap, tap } from 'rxjs';
import type { ListFilesApiService } from './list-files-api.service';
import {
  findGrownList,
  type GrownList,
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
  /** The class name for the log, written out since the release build shortens it. */
  protected abstract readonly logName: string;

  /** By file, the lists as they were before an import that got no answer, or was cancelled. */
  private readonly unanswered = new Map<string, readonly List[]>();

  /** Loads all lists again. */
  protected abstract reload(): Promise<unknown>;

  /** Whether lines of this file may have been imported, though no answer has said so. */
  isUncertain(file: File): boolean {
    return this.unanswered.has(toFileKey(file));
  }

  /** Reads the lists again, and returns the one that seems to have the lines of the file already. */
  async findGrown(
    request: Pick<ListImport, 'operation' | 'listId' | 'file'>,
  ): Promise<GrownList | undefined> {
    const before = this.unanswered.get(toFileKey(request.file)) ?? [];
    this.store.set(await loadUntilUnchanged(this.store, () => this.api.getAll()));
    return findGrownList(request, before, this.store.getAll());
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

  /** Emits one result, also for a refusal. Unsubscribing cancels the import. */
  protected importFile(request: ListImport): Observable<ListUploadResult> {
    const key = toFileKey(request.file);
    const before = this.store.getAll();
    let isAnswered = false;
    return this.api.importFile(request).pipe(
      map((answer) => {
        const { status, importedAmount, wrongAmount } = answer;
        const counts = { importedAmount, wrongAmount };
        console.log(`[${this.logName}.importFile]:`, request.operation, status, counts);
        return { status, result: mapImportAnswer(answer, request, this.rules) };
      }),
      switchMap(({ status, result }) =>
        status === 0 ? this.checkFile(request.file, result) : of(result),
      ),
      tap(({ createdId, errors }) => {
        // The lines may have arrived before the user edited the file.
        isAnswered = !errors?.unanswered && !errors?.fileChanged;
        if (createdId !== undefined) this.unanswered.delete(key);
        if (createdId !== undefined || errors?.changedMeanwhile) void this.reload();
        if (createdId !== undefined) this.store.setActive(createdId);
      }),
      finalize(() => {
        if (isAnswered) return;
        this.unanswered.set(key, before);
        void this.reload();
      }),
    );
  }

  /** Finds out whether the browser has refused to read the file, or the connection has failed. */
  private async checkFile(file: File, result: ListUploadResult): Promise<ListUploadResult> {
    try {
      await file.slice(0, 1).arrayBuffer();
      return result;
    } catch {
      return { ...result, errors: { fileChanged: true } };
    }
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
