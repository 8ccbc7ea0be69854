import { computed, inject, signal } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { WindowUnloadController } from '@core/platform/window-unload.controller';
import { NotificationTexts } from '@core/toasts/notification-texts.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { FileLoader } from '@core/utils/file-loader.service';
import type {
  ListImport,
  ListImportErrors,
  ListUploadResult,
} from '@data/list-files/list-import.model';
import { ModalService } from '@ui-kit/modal/modal.service';
import { formatThousands } from '@ui-kit/text/format-thousands.model';
import { finalize, type Observable, Subject, take, takeUntil } from 'rxjs';

/** What happens to a file. It doesn't change any more once the request is sent. */
export type ListImportJob = Pick<ListImport, 'operation' | 'listId' | 'file'>;

export type ListImportTexts = {
  empty: string;
  alreadyInProgress: string;
  /** What the limit applies to, such as "list". */
  limitedUnit: string;
  /** For refusals without a reason. By default, it is the general error. */
  refused?: string;
  describeRejected: (wrongAmount: number, importedAmount: number) => string;
};

export type ListImportEvents = {
  limitShown: () => void;
  limitRefused?: () => void;
  rejectedDownloaded?: () => void;
  rejectedClosed?: () => void;
};

const changedTexts = {
  created: 'No records were imported, because a colleague has created a list in the meantime',
  deleted: 'No records were imported, because the list no longer exists',
};

/**
 * Imports files into one kind of list, and tells the user how it went, also on another page. It asks
 * whether to go on with a file that is too long, and offers rejected rows as a file.
 */
export abstract class ListImporter<Job extends ListImportJob> {
  protected abstract readonly texts: ListImportTexts;
  protected abstract readonly events: ListImportEvents;
  /** Names the running import among the reasons to ask before the page is closed. */
  protected abstract readonly unloadKey: string;

  protected readonly toastNotificationsService = inject(ToastNotificationsService);
  private readonly fileLoader = inject(FileLoader);
  private readonly modalService = inject(ModalService);
  private readonly windowUnloadController = inject(WindowUnloadController);

  private readonly _running = signal<readonly Job[]>([]);
  protected readonly running = this._running.asReadonly();
  readonly isImporting = computed(() => this.running().length > 0);
  private readonly cancellations = new Subject<void>();

  /** Emits one result, also for a refusal. Unsubscribing aborts the request. */
  protected abstract send(job: Job, breakOnLinesLimit: boolean): Observable<ListUploadResult>;
  /** Called when at least one record was imported. */
  protected abstract finish(job: Job, result: ListUploadResult): void;
  /** Called when the import has failed, and another try may succeed. */
  protected fail(_job: Job): void {}

  import(job: Job): void {
    this.run(job, true);
  }

  cancel(): void {
    this.cancellations.next();
  }

  /** Without `breakOnLinesLimit`, as many records are imported as the list has room for. */
  private run(job: Job, breakOnLinesLimit: boolean): void {
    this.setRunning([...this.running(), job]);
    this.send(job, breakOnLinesLimit)
      .pipe(
        take(1),
        takeUntil(this.cancellations),
        finalize(() => this.setRunning(this.running().filter((other) => other !== job))),
      )
      .subscribe({
        next: (result) => this.processResult(job, result, breakOnLinesLimit),
        error: (error: unknown) => {
          console.error('[ListImporter.run]:', toLoggedError(error));
          this.toastNotificationsService.openDefaultError();
          this.fail(job);
        },
      });
  }

  private setRunning(jobs: readonly Job[]): void {
    this._running.set(jobs);
    this.windowUnloadController.updateBeforeUnloadValue(this.unloadKey, jobs.length > 0);
  }

  private processResult(job: Job, result: ListUploadResult, breakOnLinesLimit: boolean): void {
    const { success, errors, importedAmount } = result;
    const limit = errors?.outOfLinesLimit?.linesLimit ?? errors?.importAttempt?.limitAmount;
    const rejected = errors?.partlyImported ?? errors?.notImported;
    // A full list refuses the file again after the user has confirmed.
    if (limit !== undefined && breakOnLinesLimit) void this.askAboutLimit(job, limit);
    else if (!success && (!rejected || errors?.notImported?.isEmpty)) {
      this.toastNotificationsService.openError(findError(errors, this.texts));
      if (!rejected) this.fail(job);
    } else {
      if (rejected) this.offerRejected(rejected, importedAmount);
      if (success || importedAmount > 0) this.finish(job, result);
      else this.fail(job);
    }
  }

  private async askAboutLimit(job: Job, limit: number): Promise<void> {
    const { limitedUnit } = this.texts;
    const amount = formatThousands(limit);
    const answer = this.modalService.ask({
      title: 'Import limit warning',
      description: `Your upload file contains more than the maximum\nlimit of ${amount} records per ${limitedUnit}. Only the first ${amount}\nrecords will be uploaded.\n\nDo you want to continue with the upload?`,
      confirmText: 'Yes, continue',
      cancelText: 'Cancel',
    });
    this.events.limitShown();
    if (await answer) this.run(job, false);
    else this.events.limitRefused?.();
  }

  private offerRejected(
    { wrongAmount, resultingFile }: NonNullable<ListImportErrors['partlyImported']>,
    importedAmount: number,
  ): void {
    const { blob, name: fileName } = resultingFile;
    const handler = () => {
      this.fileLoader.downloadBlob(blob, { fileName });
      this.events.rejectedDownloaded?.();
    };
    this.toastNotificationsService.openWarning(
      this.texts.describeRejected(wrongAmount, importedAmount),
      {
        action: { label: 'Download', handler },
        closed: ({ useActionHandler }) => {
          if (!useActionHandler) this.events.rejectedClosed?.();
        },
      },
    );
  }
}

function findError(errors: ListImportErrors | undefined, texts: ListImportTexts): string {
  if (!errors) return texts.refused ?? NotificationTexts.error;
  if (errors.notImported?.isEmpty) return texts.empty;
  if (errors.alreadyInProgress) return texts.alreadyInProgress;
  if (errors.changedMeanwhile) return changedTexts[errors.changedMeanwhile];
  if (errors.refused) return `No records were imported: ${errors.refused}`;
  if (errors.outOfListsLimit) {
    return `The limit of ${errors.outOfListsLimit.listsLimit} record lists has been reached`;
  }
  return NotificationTexts.error;
}
