/*
 * Adds to the generic `ListImporter` what is specific to record lists: the requests, the texts,
 * the analytics events and the steps after a success or failure. `import` starts a job, and `send`
 * picks the request that fits its operation. After a success, the imported list becomes the choice
 * for the campaign, provided that the user hasn't moved on. An effect keeps the campaign editor
 * informed about whether a file is being mapped or imported.
 */
import { DestroyRef, effect, inject, type Provider, Service } from '@angular/core';
import type { ListUploadResult } from '@data/list-files/list-import.model';
import {
  NEW_LIST_ID,
  type RecordListColumnMatch,
  recordListUploadUnloadKey,
} from '@data/record-lists/record-list.model';
import { RecordListsController } from '@data/record-lists/record-lists.controller';
import type { Observable } from 'rxjs';
import { CampaignEditorAnalytics } from '../analytics/campaign-editor-analytics';
import { CampaignEditorService } from '../campaign-editor/state/campaign-editor.service';
import {
  ListImporter,
  type ListImportEvents,
  type ListImportJob,
  type ListImportTexts,
} from '../list-import/list-importer';
import { RecordListChoice } from './record-list-choice';
import { RecordListMatching } from './record-list-matching';

/**
 * The job carries its own matches, because the mapping is closed in `RecordListMatching` before
 * the upload request is emitted.
 */
type RecordListJob = ListImportJob & { matches: readonly RecordListColumnMatch[] };

/** The backend returns at most this many rejected rows. */
const MAX_REJECTED_ROWS = 5000;

/**
 * Imports files into record lists, and selects the imported list for the edited campaign. A running
 * import continues when the user leaves the step or the editor.
 */
@Service({ autoProvided: false })
export class RecordListImporter extends ListImporter<RecordListJob> {
  private readonly analytics = inject(CampaignEditorAnalytics);
  private readonly campaignEditorService = inject(CampaignEditorService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly recordListChoice = inject(RecordListChoice);
  private readonly recordListMatching = inject(RecordListMatching);

  protected readonly lists = inject(RecordListsController);
  protected readonly unloadKey = recordListUploadUnloadKey;
  protected readonly texts: ListImportTexts = {
    empty: "File doesn't contain any records",
    alreadyInProgress: 'Other operation is currently in progress for list',
    limitedUnit: 'list',
    // With 3 rejected and 97 imported rows, the text says "3 of 100". With 6000 rejected and 1000
    // imported rows, it says "6000 of 7000" and mentions the download limit.
    describeRejected: (wrongAmount, importedAmount) => {
      const total = wrongAmount + importedAmount;
      // Exactly 5000 rejected rows can still all be downloaded, so the limit is mentioned only
      // above that. The text repeats the number, so it has to change together with the constant.
      return wrongAmount > MAX_REJECTED_ROWS
        ? `Failed to import ${wrongAmount} of ${total} records. Only the first 5000 entries are available to download for details and corrections`
        : `Failed to import ${wrongAmount} of ${total} contacts. Download failed entries for details and correction`;
    },
  };
  protected readonly events: ListImportEvents = {
    limitShown: () => this.analytics.sendShowWarningRecordListEvent(),
    rejectedDownloaded: () => this.analytics.sendDownloadFailedRecordsEvent(),
    rejectedClosed: () => this.analytics.sendCloseFailedRecordsEvent(),
  };

  constructor() {
    super();
    // `effect` needs an injection context, which the constructor provides. It runs again whenever
    // the running jobs or the open mapping change.
    effect(() => {
      // Appending doesn't count, so the editor isn't told "importing" when records are only being
      // added to a list.
      const isListBeingImported = this.running().some(({ operation }) => operation !== 'append');
      const openUpload = this.recordListMatching.isOpen() ? 'matching' : null;
      // An import takes precedence over an open mapping. The value is null if there is neither.
      this.campaignEditorService.setListUpload(isListBeingImported ? 'importing' : openUpload);
    });
  }

  /**
   * The event is sent before the import starts, so it counts attempts, including those that fail
   * later.
   */
  override import(job: RecordListJob): void {
    if (job.operation === 'create') this.analytics.sendUploadRecordListEvent();
    else if (job.operation === 'append') this.analytics.sendAddMoreRecordListEvent();
    else this.analytics.sendReplaceRecordListEvent();
    super.import(job);
  }

  protected send(
    { operation, listId, file, matches }: RecordListJob,
    breakOnLinesLimit: boolean,
  ): Observable<ListUploadResult> {
    const { lists } = this;
    // A new list has no id yet, so this request is the only one without `listId`.
    if (operation === 'create') return lists.uploadRecords(file, matches, breakOnLinesLimit);
    return operation === 'append'
      ? lists.appendRecords(listId, file, matches, breakOnLinesLimit)
      : lists.replaceRecords(listId, file, matches, breakOnLinesLimit);
  }

  /** Reopens the column mapping, so that the user doesn't have to redo it. */
  protected override prepareRetry({ file }: RecordListJob): void {
    this.recordListMatching.restoreAfterFailure(file);
  }

  protected override handleSuccess(
    { listId }: RecordListJob,
    { createdId: importedListId = NEW_LIST_ID, fdncValidationResult }: ListUploadResult,
  ): void {
    // The user may have left the editor or selected another list during the import.
    const isListStillSelected =
      !this.destroyRef.destroyed && this.recordListChoice.listId() === listId;
    // `destroyed` is checked first, so the choice isn't read once the editor is gone. The import
    // itself may finish after that point.
    if (isListStillSelected) {
      this.campaignEditorService.markListAsEdited();
      // Nothing has to wait for the result, and `choose` handles a failed synchronization itself,
      // so the promise is dropped on purpose.
      void this.recordListChoice.choose(importedListId);
    }
    // Stands outside the check above, so the user gets this warning even after leaving the editor
    // or selecting another list.
    if (fdncValidationResult === 'SkippedDueRate') {
      this.toastNotificationsService.openWarning(
        'You’ve reached the limit for uploading dialing lists. We’ve hidden the results of the National DNC list verification for security purposes. Please note Brevane will exclude the phone numbers registered with the National DNC list from a given campaign.',
      );
    }
  }
}

/**
 * The campaign editor provides these services, not its record list step. Otherwise, the user would
 * lose the column mapping and the progress of an import by opening another step.
 */
export const recordListProviders: Provider[] = [
  RecordListChoice,
  RecordListImporter,
  RecordListMatching,
];
