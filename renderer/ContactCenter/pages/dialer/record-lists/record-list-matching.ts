import { computed, DestroyRef, inject, Service, signal } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import type { RecordListColumnMetadata } from '@data/record-lists/record-list.model';
import { RecordListsController } from '@data/record-lists/record-lists.controller';
import { finalize, type Subscription, take } from 'rxjs';
import { type ColumnMatches, takeSuggestions } from './column-matches.model';
import type { ChosenFile, Replacement } from './record-list-upload.model';

/** A file with what the user has said about its columns. */
export type MatchedFile = ChosenFile & {
  columns: readonly RecordListColumnMetadata[];
  matches: ColumnMatches;
  /** Whether columns without a field go into the notes. */
  noteAutoMap: boolean;
};

/**
 * Holds the file that is on its way into a record list, until the import takes it over. It belongs
 * to a visit to the editor, so that the work on its columns stays when the step is left.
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
  /** Ends when a list is chosen or more records are to be added. */
  replacement?: Replacement;
  private parsing?: Subscription;
  private handedOver: MatchedFile | null = null;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.parsing?.unsubscribe());
  }

  /** Has the columns read. A file that can't be read leaves the one before in its place. */
  open(chosen: ChosenFile): void {
    this.parsing?.unsubscribe();
    this._isParsing.set(true);
    this.parsing = this.recordListsController
      .parseRecords(chosen.file)
      .pipe(
        take(1),
        finalize(() => this._isParsing.set(false)),
      )
      .subscribe({
        next: (columns) => {
          if (columns.length > 0) {
            const matches = takeSuggestions(columns);
            this._file.set({ ...chosen, columns, matches, noteAutoMap: false });
          } else this.toastNotificationsService.openError("File doesn't contain any records");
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

  /** Ends the matching, since the import begins. */
  handOver(): void {
    this.handedOver = this.file();
    this._file.set(null);
  }

  /** Brings a file back whose import has failed, unless there is another one by now. */
  takeBack(file: File): void {
    if (this.handedOver?.file !== file || this.isOpen()) return;
    this._file.set(this.handedOver);
    this.replacement = this.handedOver.replacement;
  }

  close(): void {
    this.parsing?.unsubscribe();
    this._file.set(null);
  }
}
