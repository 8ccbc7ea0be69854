/*
 * Adapts the shared list importer to the do-not-call list. It supplies the texts, the analytics
 * events and the service calls, and inherits the rest from `ListImporter`. `send` picks the
 * service call by the job's operation.
 */
import { inject, Service } from '@angular/core';
import type { ListUploadResult } from '@data/list-files/list-import.model';
import { TDNC_UPLOAD_UNLOAD_KEY } from '@data/tdnc/tdnc-list.model';
import { TdncService } from '@data/tdnc/tdnc.service';
import type { Observable } from 'rxjs';
import { CampaignsPageAnalytics } from '../analytics/campaigns-page-analytics';
import {
  ListImporter,
  type ListImportEvents,
  type ListImportJob,
  type ListImportTexts,
} from '../list-import/list-importer';
import { DncTexts } from './dnc-texts.model';

/** Imports files into the tenant's do-not-call list. */
@Service()
export class TdncImporter extends ListImporter<ListImportJob> {
  private readonly analytics = inject(CampaignsPageAnalytics);
  protected readonly lists = inject(TdncService);

  protected readonly unloadKey = TDNC_UPLOAD_UNLOAD_KEY;
  protected readonly texts: ListImportTexts = {
    empty: DncTexts.errors.empty,
    alreadyInProgress: DncTexts.errors.inProgress,
    limitedUnit: 'tDNC',
    refused: DncTexts.errors.template,
    describeRejected: (wrongAmount) =>
      `Failed to import ${wrongAmount} records. Download failed entries for details and correction.`,
  };
  /**
   * A refused limit sends the same event as `cancel`, so the analytics don't tell the two apart.
   */
  protected readonly events: ListImportEvents = {
    limitShown: () => this.analytics.sendShowWarningTDNCEvent(),
    limitRefused: () => this.analytics.sendCancelUploadTDNCEvent(),
  };

  /**
   * The event follows the base class's cancelling, so it isn't sent if that throws.
   */
  override cancel(): void {
    super.cancel();
    this.analytics.sendCancelUploadTDNCEvent();
  }

  protected send(
    { operation, listId, file }: ListImportJob,
    breakOnLinesLimit: boolean,
  ): Observable<ListUploadResult> {
    // Creating comes first because it is the only call that takes no list id. Whatever is neither
    // 'create' nor 'append' ends in a replacement, so a further operation would need its own
    // branch.
    if (operation === 'create') return this.lists.uploadTdncRecords(file, breakOnLinesLimit);
    return operation === 'append'
      ? this.lists.appendTdncRecords(listId, file, breakOnLinesLimit)
      : this.lists.replaceTdncRecords(listId, file, breakOnLinesLimit);
  }
}
