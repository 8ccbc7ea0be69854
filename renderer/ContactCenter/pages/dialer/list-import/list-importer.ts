import { computed, inject, signal } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { WindowUnloadController } from '@core/platform/window-unload.controller';
import { NotificationTexts } from '@core/toasts/notification-texts.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { FileLoader } from '@core/utils/file-loader.service';
import type { ListFilesService } from '@data/list-files/list-files.service';
import type {
  GrownList,
  ListImport,
  ListImportErrors,
  ListUploadResult,
} from '@data/list-files/list-import.model';
import { ModalService } from '@ui-kit/modal/modal.service';
import { formatThousands } from '@ui-kit/text/format-thousands.model';
import {
  defer,
  EMPTY,
  finalize,
  type Observable,
  of,
  Subject,
  switchMap,
  take,
  takeUntil,
} from 'rxjs';

/** A file to import, and whether to create, extend or replace a list with it. */
export type ListImportJob = Pick<ListImport, 'operation' | 'listId' | 'file'>;

export type ListImportTexts = {
  empty: string;
  alreadyInProgress: string;
  /** The word for a list in messages such as "the limit of 10,000 records per list". */
  limitedUnit: string;
  /**
   * Shown if the backend refuses a file without giving a reason. Defaults to the general error
   * message.
   */
  refused?: string;
  describeRejected: (wrongAmount: number, importedAmount: number) => string;
};

export type ListImportEvents = {
  limitShown: () => void;
  limitRefused?: () => void;
  rejectedDownloaded?: () => void;
  rejectedClosed?: () => void;
};

const unansweredText =
  "We couldn't confirm the upload. Your records may still be importing, so check the list before you try again.";
const fileChangedText =
  'The file has changed since you chose it, and can’t be uploaded. Please choose it again';
const changedTexts = {
  created:
    'No records were imported because a colleague just created a list. Add your records to that list instead.',
  deleted:
    'No records were imported because this list no longer exists. Upload your file to a new list instead.',
};

let nextImporterId = 0;

/**
 * Imports files into one kind of list, and shows the result even if the user has opened another
 * page. Offers to import only part of a file that is too long, and to download rejected rows.
 */
export abstract class ListImporter<Job extends ListImportJob> {
  protected abstract readonly lists: Pick<
    ListFilesService<{ id: string; validLines: number }>,
    'isUncertain' | 'findGrownList'
  >;
  protected abstract readonly texts: ListImportTexts;
  protected abstract readonly events: ListImportEvents;
  /** The key of the warning that appears when the user closes the application during an import. */
  protected abstract readonly unloadKey: string;

  protected readonly toastNotificationsService = inject(ToastNotificationsService);
  private readonly fileLoader = inject(FileLoader);
  private readonly modalService = inject(ModalService);
  private readonly windowUnloadController = inject(WindowUnloadController);

  /** An import may still be running when the next editor creates another importer. */
  private readonly importerId = nextImporterId++;
  private readonly _running = signal<readonly Job[]>([]);
  protected readonly running = this._running.asReadonly();
  readonly isImporting = computed(() => this.running().length > 0);
  private readonly cancellations = new Subject<void>();
  /** The id of the toast about the last failure. The next import closes that toast. */
  private failureId?: string;

  /**
   * Uploads the file and emits the result, even if the backend refuses the file. Unsubscribe to
   * abort the upload.
   */
  protected abstract send(job: Job, breakOnLinesLimit: boolean): Observable<ListUploadResult>;
  /** Called when at least one record has been imported. */
  protected handleSuccess(_job: Job, _result: ListUploadResult): void {}
  /** Called when the import has failed, but may succeed if the user tries again. */
  protected prepareRetry(_job: Job): void {}

  import(job: Job): void {
    if (this.failureId) this.toastNotificationsService.close(this.failureId);
    this.run(job);
  }

  cancel(): void {
    this.cancellations.next();
  }

  /** `acceptedLimit` is set only if the user has agreed to import part of the file. */
  private run(job: Job, acceptedLimit?: number): void {
    this.setRunning([...this.running(), job]);
    const isFullImport = acceptedLimit === undefined;
    const mayAlreadyBeImported = isFullImport && this.lists.isUncertain(job.file);
    const isConfirmed$ = mayAlreadyBeImported
      ? defer(() => this.confirmSecondImport(job))
      : of(true);
    isConfirmed$
      .pipe(
        switchMap((isConfirmed) => (isConfirmed ? this.send(job, isFullImport) : EMPTY)),
        take(1),
        takeUntil(this.cancellations),
        finalize(() => this.setRunning(this.running().filter((running) => running !== job))),
      )
      .subscribe({
        next: (result) => this.processResult(job, result, acceptedLimit),
        error: (error: unknown) => {
          console.error('[ListImporter.run]:', toLoggedError(error));
          this.toastNotificationsService.openDefaultError();
          this.prepareRetry(job);
        },
      });
  }

  private setRunning(jobs: readonly Job[]): void {
    this._running.set(jobs);
    const unloadKey = `${this.unloadKey}-${this.importerId}`;
    this.windowUnloadController.updateBeforeUnloadValue(unloadKey, jobs.length > 0);
  }

  private processResult(job: Job, result: ListUploadResult, acceptedLimit?: number): void {
    const { success, errors, importedAmount } = result;
    const exceededLimit = findLinesLimit(errors);
    const isFullImport = acceptedLimit === undefined;
    // Offers a partial import only once. If the list is already full, the backend refuses the
    // partial import too, and a second offer wouldn't help.
    if (exceededLimit !== undefined && isFullImport) {
      void this.offerPartialImport(job, exceededLimit);
      return;
    }
    const isFileEmpty = !success && !!errors?.notImported?.isEmpty;
    if (isFileEmpty) {
      this.showImportError(errors);
      return;
    }
    const rejectedRecords = errors?.partlyImported ?? errors?.notImported;
    const isFileRefused = !success && !rejectedRecords;
    if (isFileRefused) {
      this.showImportError(errors);
      this.prepareRetry(job);
      return;
    }
    if (rejectedRecords) this.offerRejectedRecords(rejectedRecords, importedAmount);
    const hasImportedRecords = success || importedAmount > 0;
    if (!hasImportedRecords) {
      this.prepareRetry(job);
      return;
    }
    if (isFullImport) {
      this.toastNotificationsService.openSuccess('CSV file uploaded successfully');
    } else {
      this.warnAboutSkippedRecords(importedAmount, acceptedLimit);
    }
    this.handleSuccess(job, result);
  }

  private showImportError(errors?: ListImportErrors): void {
    // If the backend doesn't respond, this error appears only after several minutes. It stays open,
    // because the user may not be looking.
    const options = { preventAutoclose: errors?.unanswered };
    const text = getErrorText(errors, this.texts);
    this.failureId = this.toastNotificationsService.openError(text, options);
  }

  private warnAboutSkippedRecords(importedAmount: number, limit: number): void {
    this.toastNotificationsService.openWarning(
      `Records imported: ${formatThousands(importedAmount)}. The rest were skipped because of the limit of ${formatThousands(limit)} records per ${this.texts.limitedUnit}`,
      { preventAutoclose: true },
    );
  }

  /**
   * If the last import of this file got no response but seems to have succeeded, asks whether to
   * import the file again. Returns whether to continue.
   */
  private async confirmSecondImport(job: Job): Promise<boolean> {
    const grownList = await this.lists.findGrownList(job);
    if (!grownList) return true;
    const isConfirmed = await this.modalService.ask({
      title: 'Upload the file again?',
      description: `We couldn't confirm your last upload of this file, but its records\nmay already be imported: ${describeGrownList(grownList)}.\n\nDo you want to upload them again?`,
      confirmText: 'Upload again',
      cancelText: 'Cancel',
    });
    if (!isConfirmed) this.acceptFirstImport(job, grownList);
    return isConfirmed;
  }

  private acceptFirstImport(job: Job, { id, lines, linesBefore }: GrownList): void {
    const importedAmount = lines - linesBefore;
    this.handleSuccess(job, { success: true, createdId: id, importedAmount });
  }

  private async offerPartialImport(job: Job, limit: number): Promise<void> {
    const { limitedUnit } = this.texts;
    const limitText = formatThousands(limit);
    const isAppending = job.operation === 'append';
    const problemText = isAppending
      ? 'Adding this file would exceed'
      : 'Your upload file contains more than';
    const importedPartText = isAppending
      ? 'the records that\nstill fit'
      : `the first ${limitText}\nrecords`;
    const confirmation = this.modalService.ask({
      title: 'Import limit warning',
      description: `${problemText} the maximum\nlimit of ${limitText} records per ${limitedUnit}. Only ${importedPartText} will be uploaded.\n\nDo you want to continue with the upload?`,
      confirmText: 'Yes, continue',
      cancelText: 'Cancel',
    });
    this.events.limitShown();
    if (await confirmation) this.run(job, limit);
    else this.events.limitRefused?.();
  }

  /** Offers to download a file with the records that couldn't be imported. */
  private offerRejectedRecords(
    { wrongAmount, resultingFile }: NonNullable<ListImportErrors['partlyImported']>,
    importedAmount: number,
  ): void {
    const downloadRejectedRecords = () => {
      this.fileLoader.downloadBlob(resultingFile.blob, { fileName: resultingFile.name });
      this.events.rejectedDownloaded?.();
    };
    this.toastNotificationsService.openWarning(
      this.texts.describeRejected(wrongAmount, importedAmount),
      {
        action: { label: 'Download', handler: downloadRejectedRecords },
        closed: ({ useActionHandler: wasDownloaded }) => {
          if (!wasDownloaded) this.events.rejectedClosed?.();
        },
      },
    );
  }
}

const findLinesLimit = (errors?: ListImportErrors): number | undefined =>
  errors?.outOfLinesLimit?.linesLimit ?? errors?.importAttempt?.limitAmount;

const describeGrownList = ({ name, linesBefore, lines }: GrownList): string =>
  linesBefore > 0 || !name
    ? `the list grew from ${formatThousands(linesBefore)} to ${formatThousands(lines)} records`
    : `the new list “${name}” contains ${formatThousands(lines)} ${lines === 1 ? 'record' : 'records'}`;

function getErrorText(errors: ListImportErrors | undefined, texts: ListImportTexts): string {
  if (!errors) return texts.refused ?? NotificationTexts.error;
  if (errors.unanswered) return unansweredText;
  if (errors.fileChanged) return fileChangedText;
  if (errors.notImported?.isEmpty) return texts.empty;
  if (errors.alreadyInProgress) return texts.alreadyInProgress;
  if (errors.changedMeanwhile) return changedTexts[errors.changedMeanwhile];
  if (errors.refused) return `No records were imported: ${errors.refused}`;
  if (errors.outOfListsLimit) {
    return `The limit of ${errors.outOfListsLimit.listsLimit} record lists has been reached`;
  }
  const limit = findLinesLimit(errors);
  return limit === undefined
    ? NotificationTexts.error
    : `No records were imported because the limit of ${formatThousands(limit)} records per ${texts.limitedUnit} has been reached`;
}
