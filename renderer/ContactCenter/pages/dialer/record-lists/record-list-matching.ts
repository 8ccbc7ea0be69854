import { computed, DestroyRef, inject, Service, signal } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import type { RecordListColumnMetadata } from '@data/record-lists/record-list.model';
import { RecordListsController } from '@data/record-lists/record-lists.controller';
import { finalize, type Subscription, take } from 'rxjs';
import { type ColumnMatches, matchSuggestedFields } from './column-matches.model';
import type { ChosenFile, Replacement } from './record-list-upload.model';

/** A file, with the record fields that the user has chosen for its columns. */
export type MatchedFile = ChosenFile & {
  columns: readonly RecordListColumnMetadata[];
  matches: ColumnMatches;
  /** Whether unmapped columns are added to the notes. */
  noteAutoMap: boolean;
};

/**
 * Holds the file whose columns the user is mapping, so that the user can leave the step and return
 * without losing the mapping.
 */
@Service({ autoProvided: false })
export class RecordListMatching {
  private readonly recordListsController = inject(RecordListsController);
  private readonly toastNotificationsService = inject(ToastNotificationsService);

  private readonly _file = signal<MatchedFile | null>(null);
  readonly file = this._file.asReadonly();
  private readonly _isParsing = signal(false);
  readonly isParsing = this._isParsing.asReadonly();
  readonly isOpen = computed(() => this.isParsing() || !!this.file());
  /**
   * The user's last click on "Replace". Undefined again after the user has imported a file,
   * selected a list or clicked "Add more".
   */
  replacement?: Replacement;
  private parsing?: Subscription;
  private importedFile: MatchedFile | null = null;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.parsing?.unsubscribe());
  }

  /** Reads the columns of the file. If that fails, the previous file stays open. */
  open(chosenFile: ChosenFile): void {
    this.parsing?.unsubscribe();
    this._isParsing.set(true);
    this.parsing = this.recordListsController
      .parseRecords(chosenFile.file)
      .pipe(
        take(1),
        finalize(() => this._isParsing.set(false)),
      )
      .subscribe({
        next: (columns) => {
          if (columns.length === 0) {
            this.toastNotificationsService.openError("File doesn't contain any records");
            return;
          }
          const matches = matchSuggestedFields(columns);
          this._file.set({ ...chosenFile, columns, matches, noteAutoMap: false });
        },
        error: (error: unknown) => {
          console.error('[RecordListMatching.open]:', toLoggedError(error));
          this.toastNotificationsService.openDefaultError();
        },
      });
  }

  change(change: Pick<MatchedFile, 'matches'> | Pick<MatchedFile, 'noteAutoMap'>): void {
    this._file.update((file) => file && { ...file, ...change });
  }

  /** Closes the column mapping, but remembers it so that it can be reopened if the import fails. */
  closeForImport(): void {
    this.importedFile = this.file();
    this._file.set(null);
  }

  /** Reopens the mapping of a failed import, unless the user has opened another file since. */
  restoreAfterFailure(file: File): void {
    if (this.importedFile?.file !== file || this.isOpen()) return;
    this._file.set(this.importedFile);
    this.replacement = this.importedFile.replacement;
  }

  close(): void {
    this.parsing?.unsubscribe();
    this._file.set(null);
  }
}
