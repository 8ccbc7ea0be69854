/*
 * Coordinates the do-not-call page: it reads the list and the national registry setting from
 * queries, and passes user actions to services. A file arrives either by a drop or through the
 * file chooser, and both paths end in `uploadFile`, which validates it and hands it to the
 * importer. The chooser path takes two steps, so the chosen operation is remembered in
 * `chooserOperation` between the click and the pick. The list is refreshed on creation and after
 * each completed navigation while the component lives.
 */
import { Component, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { FileLoader } from '@core/utils/file-loader.service';
import { validateFile } from '@core/utils/file-utils.model';
import { FdncSettingsQuery } from '@data/fdnc-settings/fdnc-settings.query';
import { TDNC_ACCEPTED_FILE_EXT, TDNC_ACCEPTED_MIME_TYPES } from '@data/tdnc/tdnc-list.model';
import { TdncQuery } from '@data/tdnc/tdnc.query';
import { TdncService } from '@data/tdnc/tdnc.service';
import { FileChooserComponent } from '@ui-kit/files/file-chooser.component';
import { ModalService } from '@ui-kit/modal/modal.service';
import { filter } from 'rxjs';
import { CampaignsPageAnalytics } from '../analytics/campaigns-page-analytics';
import { DncTexts } from './dnc-texts.model';
import { FdncSettingsComponent } from './fdnc-settings.component';
import { TdncImporter } from './tdnc-importer';
import { TdncListActionComponent } from './tdnc-list-action.component';
import { TdncListUploadComponent } from './tdnc-list-upload.component';

/**
 * The limit is decimal: 10,000,000 bytes, not 10 × 1024 × 1024 = 10,485,760. A file of 10,200,000
 * bytes is therefore over it, although it would fit the binary reading of 10 MB.
 */
const fileRules = { allowedExtensions: TDNC_ACCEPTED_FILE_EXT, maxSizeBytes: 10_000_000 };
/**
 * The keys must match the error codes that `validateFile` returns, because `uploadFile` uses the
 * code as an index to find the toast text.
 */
const fileErrors = { format: DncTexts.errors.format, size: DncTexts.errors.maxFileSize };

/**
 * Lets the user manage the tenant's do-not-call list, and turn the check against the national
 * registry on or off.
 */
@Component({
  selector: 'app-tdnc',
  imports: [
    FdncSettingsComponent,
    FileChooserComponent,
    TdncListActionComponent,
    TdncListUploadComponent,
  ],
  templateUrl: './tdnc.component.html',
  styleUrl: './tdnc.component.scss',
})
export class TdncComponent {
  private readonly analytics = inject(CampaignsPageAnalytics);
  private readonly fileLoader = inject(FileLoader);
  private readonly modalService = inject(ModalService);
  private readonly tdncService = inject(TdncService);
  private readonly toastNotificationsService = inject(ToastNotificationsService);
  protected readonly fdncSettingsQuery = inject(FdncSettingsQuery);
  protected readonly tdncImporter = inject(TdncImporter);
  protected readonly tdncQuery = inject(TdncQuery);

  protected readonly extensions = TDNC_ACCEPTED_FILE_EXT;
  protected readonly dragError = signal(false);
  /**
   * A required view query throws if it is read before the view exists, so it is read only in
   * response to a click, through `chooseFile`.
   */
  private readonly chooser = viewChild.required(FileChooserComponent);
  /** Whether the file that the user picks next is added to the list or replaces it. */
  private chooserOperation: 'append' | 'replace' = 'append';

  /**
   * Loading is tested first, so a reload shows 'loading' even if a mode is already stored. Once
   * loading ends, the presence of a mode alone decides between 'loaded' and 'failed'.
   */
  protected readonly nationalState = this.fdncSettingsQuery.selectSignal((query) => {
    const { loading, checkFdncForCampaignsMode } = query.getValue();
    if (loading) return 'loading';
    return checkFdncForCampaignsMode ? 'loaded' : 'failed';
  });
  protected readonly listState = this.tdncQuery.selectSignal((query) => {
    const { loading, cached } = query.getValue();
    if (loading) return 'loading';
    return cached ? 'loaded' : 'failed';
  });
  /**
   * The page works with a single list, the first in the store. It is undefined when the store is
   * empty, and `uploadFile` then creates a list.
   */
  protected readonly currentTdnc = this.tdncQuery.selectSignal((query) => query.getAll()[0]);

  constructor() {
    // The navigation to this page may already have ended, so don't wait for the event below.
    void this.tdncService.refresh();
    // `takeUntilDestroyed()` without an argument needs an injection context, so this subscription
    // has to be set up in the constructor. It ends with the component; otherwise refreshes would
    // go on after the user leaves.
    inject(Router)
      .events.pipe(
        filter((event) => event instanceof NavigationEnd),
        takeUntilDestroyed(),
      )
      .subscribe(() => void this.tdncService.refresh());
  }

  /**
   * One unaccepted type among several dragged files is enough to set the error. Null, sent when
   * the drag ends, and an empty array both give false and so clear it.
   */
  protected onDragFile(types: readonly string[] | null): void {
    this.dragError.set(!!types?.some((type) => !TDNC_ACCEPTED_MIME_TYPES.includes(type)));
  }

  /**
   * Passes 'append' although this button belongs to the state without a list: if there is still
   * none when the file is picked, `uploadFile` turns the operation into 'create'.
   */
  protected onUploadClick(): void {
    this.chooseFile('append');
    this.analytics.sendUploadTDNCEvent();
  }

  protected onAppendTdncClick(): void {
    this.chooseFile('append');
    this.analytics.sendAddMoreTDNCEvent();
  }

  protected onReplaceTdncClick(): void {
    this.chooseFile('replace');
    this.analytics.sendReplaceTDNCEvent();
  }

  protected uploadChosenFile(file: File): void {
    this.uploadFile(file, this.chooserOperation);
  }

  /**
   * The default applies to callers that pass no operation, so a file is added to an existing list
   * unless replacement is asked for explicitly.
   */
  protected uploadFile(file: File, operation: 'append' | 'replace' = 'append'): void {
    const fileError = validateFile(file, fileRules);
    if (fileError) {
      this.toastNotificationsService.openError(fileErrors[fileError]);
      return;
    }
    // Read at upload time rather than at the click, so a list that appeared or vanished while the
    // chooser was open is taken into account. With a list 'a' and 'replace' the job is `{
    // operation: 'replace', listId: 'a' }`; without one, the requested operation is dropped.
    const list = this.currentTdnc();
    this.tdncImporter.import(
      list ? { operation, listId: list.id, file } : { operation: 'create', listId: '', file },
    );
  }

  protected async onDeleteTdncClick(listId: string): Promise<void> {
    const answer = this.modalService.ask({
      title: 'Delete Confirmation',
      description:
        'You are about to delete your DNC list. Once deleted,\nthe service will no longer restrict calls to numbers\ncontained in the DNC list.\n\nAre you sure you want to delete the DNC list?',
      confirmText: 'Confirm',
      cancelText: 'Cancel',
    });
    // Sent after the question has been opened but before its answer is awaited, so the event
    // counts clicks on Delete, including those the user then cancels.
    this.analytics.sendDeleteTDNCEvent();
    if (!(await answer)) return;
    if (await this.tdncService.deleteTdnc(listId)) {
      this.toastNotificationsService.openSuccess('The Do Not Call list was successfully deleted.');
    } else this.toastNotificationsService.openWarning('Failed to delete The Do Not Call list');
  }

  /**
   * The event is sent before the file is requested, so failed exports are counted too. A missing
   * file leads to the general error toast instead of a download.
   */
  protected async onDownloadTdncClick(listId: string): Promise<void> {
    this.analytics.sendExportTDNCEvent();
    const file = await this.tdncService.getTdncFile(listId);
    if (file) this.fileLoader.downloadBlob(file.blob, { fileName: 'tdnc.csv' });
    else this.toastNotificationsService.openDefaultError();
  }

  /**
   * The operation must be stored before the chooser opens, since `uploadChosenFile` reads it once
   * a file is picked. Each call overwrites it, so an abandoned 'replace' can't leak into a later
   * 'append'.
   */
  private chooseFile(operation: 'append' | 'replace'): void {
    this.chooserOperation = operation;
    this.chooser().open();
  }
}
