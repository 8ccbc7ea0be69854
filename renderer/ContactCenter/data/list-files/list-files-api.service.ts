/*
 * Sends the HTTP requests for importing, exporting, undoing and deleting lists; a subclass
 * supplies the endpoint key. An import stays an Observable, so that unsubscribing cancels it, and
 * its response goes through `readImportAnswer` whether the status means success or failure. The
 * other methods return promises.
 */
import { HttpErrorResponse } from '@angular/common/http';
import type { Endpoints } from '@core/config/config-document.model';
import { authorized, type RestAddress, RestApiService } from '@core/http/rest-api.service';
import { withRetry } from '@core/utils/async-utils.model';
import { catchError, map, type Observable, of } from 'rxjs';
import { type ListImport, type ListImportAnswer, readImportAnswer } from './list-import.model';

/** Imports lists of phone numbers from files, and exports them. */
export abstract class ListFilesApiService<List> {
  abstract getAll(): Promise<List[]>;
  /** Emits the response even if the import is refused. Unsubscribing cancels the import. */
  abstract importFile(request: ListImport): Observable<ListImportAnswer>;
  /** Returns the list as CSV text. */
  abstract getList(listId: string): Promise<string>;
  /** Deletes the numbers that were imported with this tag. */
  abstract undoImportRecords(tag: string): Promise<void>;
  /** Returns whether the list was deleted. */
  abstract deleteList(listId: string): Promise<boolean>;
}

const methods = { create: 'POST', append: 'PATCH', replace: 'PUT' } as const;

export abstract class HttpListFilesApiService<List>
  extends RestApiService
  implements ListFilesApiService<List>
{
  protected abstract readonly endpoint: keyof Endpoints;

  async getAll(): Promise<List[]> {
    // `detail` is checked after `withRetry`, so an answer with an error text throws at once
    // instead of causing another attempt. A body without `items` gives an empty array.
    const { items = [], detail: errorText } = await withRetry(
      () => this.send<{ items?: List[]; detail?: string }>('getAll', 'GET', [this.endpoint]),
      { max: 3, delayInMs: 3000 },
    );
    if (errorText) throw new Error(errorText);
    return items;
  }

  importFile(request: ListImport): Observable<ListImportAnswer> {
    const { operation, listId, file, breakOnLinesLimit, columns } = request;
    // The result needs the status and the headers, which hold the counts and the tag, so the whole
    // response is observed. The body is read as text because it can be CSV as well as JSON.
    const options = {
      ...authorized,
      body: createFileForm(file),
      params: { breakOnLinesLimit, ...columns },
      observe: 'response',
      responseType: 'text',
    } as const;
    // A new list has no id yet, so its path is the endpoint plus `data`, without an empty segment
    // for `listId`.
    const path = operation === 'create' ? ['data'] : [listId, 'data'];
    return this.createRequest('importFile', [this.endpoint, ...path], (url) =>
      this.$http.request(methods[operation], url, options),
    ).pipe(
      map(({ status, headers, body }) => readImportAnswer(status, headers, body)),
      catchError((error: unknown) => {
        // Angular reports error statuses and lost connections (status 0) as `HttpErrorResponse`.
        // These become ordinary values; anything else still fails the stream.
        if (!(error instanceof HttpErrorResponse)) throw error;
        return of(readImportAnswer(error.status, error.headers, error.error));
      }),
    );
  }

  getList(listId: string): Promise<string> {
    const options = { ...authorized, responseType: 'text' } as const;
    return this.sendTo('getList', [this.endpoint, listId, 'data'], (url) =>
      this.$http.get(url, options),
    );
  }

  async undoImportRecords(tag: string): Promise<void> {
    await this.send('undoImportRecords', 'DELETE', [this.endpoint, 'bytag'], { params: { tag } });
  }

  async deleteList(listId: string): Promise<boolean> {
    const address: RestAddress = [this.endpoint, listId];
    const { status } = await this.send<{ status: string }>('deleteList', 'DELETE', address);
    // The result depends on the body: another `status` text gives false even though the request
    // succeeded.
    return status === 'Deleted';
  }
}

export function createFileForm(file: File): FormData {
  const form = new FormData();
  form.append('file', file, file.name);
  return form;
}
