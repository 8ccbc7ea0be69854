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

/** What managers do with lists of phone numbers, and how the store follows. */
export abstract class ListFilesService<List extends { id: string }> {
  protected abstract readonly api: ListFilesApiService<List>;
  protected abstract readonly store: BaseEntityStore<List>;
  protected abstract readonly rules: ListImportRules;
  /** Written out, because the release build shortens the names of classes. */
  protected abstract readonly logName: string;

  /** Reads all lists again. */
  protected abstract reload(): Promise<unknown>;

  /** Answers whether the import was found and taken back. */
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

  /** The stream gives one result, also for a refusal. Whoever leaves it gives the import up. */
  protected importFile(request: ListImport): Observable<ListUploadResult> {
    return this.api.importFile(request).pipe(
      map((answer) => {
        const { status, importedAmount, wrongAmount } = answer;
        const counts = { importedAmount, wrongAmount };
        console.log(`[${this.logName}.importFile]:`, request.operation, status, counts);
        return mapImportAnswer(answer, request, this.rules);
      }),
      tap(({ createdId }) => {
        if (createdId === undefined) return;
        void this.reload();
        this.store.setActive(createdId);
      }),
    );
  }

  /** Answers whether the list is gone. */
  protected async remove(listId: string): Promise<boolean> {
    try {
      const isDeleted = await this.api.deleteList(listId);
      if (isDeleted) this.store.remove(listId);
      return isDeleted;
    } catch (error) {
      console.error(`[${this.logName}.remove]:`, listId, toLoggedError(error));
      return false;
    }
  }
}
