/*
 * Coordinates the record list step of the campaign editor: selecting, uploading, extending,
 * replacing, deleting and downloading lists. The selection is held in RecordListChoice, the file
 * being matched in RecordListMatching, and the import runs in RecordListImporter. Choosing to
 * replace a list stores a replacement object in RecordListMatching, and the later upload request
 * is compared with it to decide between replacing and appending. Any other change of list clears
 * that object, which cancels the replacement.
 */
import {
  booleanAttribute,
  Component,
  computed,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { FileLoader } from '@core/utils/file-loader.service';
import { CampaignsService } from '@data/campaigns/campaigns.service';
import { NEW_LIST_ID, recordListMimeTypes } from '@data/record-lists/record-list.model';
import { RecordListsController } from '@data/record-lists/record-lists.controller';
import { RecordListsQuery } from '@data/record-lists/record-lists.query';
import { RecordListsService } from '@data/record-lists/record-lists.service';
import { ModalService } from '@ui-kit/modal/modal.service';
import { LoadFailureComponent } from '@ui-kit/empty-results/load-failure.component';
import { CampaignEditorAnalytics } from '../analytics/campaign-editor-analytics';
import type { ListImportJob } from '../list-import/list-importer';
import { ListUploadComponent } from './list-upload.component';
import {
  type RecordListAction,
  recordListActionDescription,
  recordListActionTitle,
} from './record-list-action.model';
import { RecordListChoice } from './record-list-choice';
import { RecordListImporter } from './record-list-importer';
import { RecordListInfoComponent } from './record-list-info.component';
import { RecordListMatching } from './record-list-matching';
import type { RecordListUploadRequest, Replacement } from './record-list-upload.model';
import { RecordListsComponent } from './record-lists.component';

/** The step where the user selects or uploads the list of people to call. */
@Component({
  selector: 'app-campaign-editor-step-lists',
  imports: [
    ListUploadComponent,
    LoadFailureComponent,
    RecordListInfoComponent,
    RecordListsComponent,
  ],
  templateUrl: './campaign-editor-step-lists.component.html',
  styleUrl: './campaign-editor-step-lists.component.scss',
})
export class CampaignEditorStepListsComponent {
  readonly loading = input(false, { transform: booleanAttribute });
  /** Whether to hide the panel in which the user can select a saved record list. */
  readonly compact = input(false, { transform: booleanAttribute });

  private readonly analytics = inject(CampaignEditorAnalytics);
  private readonly campaignsService = inject(CampaignsService);
  private readonly fileLoader = inject(FileLoader);
  private readonly modalService = inject(ModalService);
  private readonly recordListsController = inject(RecordListsController);
  private readonly toastNotificationsService = inject(ToastNotificationsService);
  private readonly recordListMatching = inject(RecordListMatching);
  protected readonly recordListChoice = inject(RecordListChoice);
  protected readonly recordListImporter = inject(RecordListImporter);
  protected readonly recordListsQuery = inject(RecordListsQuery);

  /**
   * Undefined while the template doesn't render the upload component, hence the optional calls
   * below.
   */
  private readonly listUpload = viewChild(ListUploadComponent);
  protected readonly dragError = signal(false);

  protected readonly hasLoaded = this.recordListsQuery.selectSignal((query) => query.getHasCache());
  protected readonly hasFailed = this.recordListsQuery.selectSignal((query) =>
    query.hasLoadFailed(),
  );
  protected readonly hasLists = this.recordListsQuery.selectSignal((query) => query.getCount() > 0);
  protected readonly isListLoaded = this.recordListsQuery.selectSignal((query) =>
    query.hasEntity(this.recordListChoice.listId()),
  );
  protected readonly allowEditingFile = computed(
    () => !this.recordListMatching.isOpen() && !this.recordListImporter.isImporting(),
  );

  /**
   * The file can still be set while it is being imported, so the importer has to be checked too.
   */
  protected readonly isMatching = computed(
    () => !!this.recordListMatching.file() && !this.recordListImporter.isImporting(),
  );

  /**
   * The conditional inject call is allowed because a constructor runs in an injection context. It
   * would throw in a later callback.
   */
  constructor() {
    // Reloads cached lists, because they may be outdated. If nothing is cached, the query loads the
    // lists anyway.
    if (this.recordListsQuery.getValue().cached) void inject(RecordListsService).reload();
  }

  /**
   * One unsupported type is enough to set the error. Null or an empty list clears it.
   */
  protected onDragFile(types: readonly string[] | null): void {
    this.dragError.set(!!types?.some((type) => !recordListMimeTypes.includes(type)));
  }

  /**
   * Clears the replacement before the first await. onReplaceRecordListClick relies on this order.
   */
  protected async onRecordListChanged(listId: string): Promise<void> {
    this.recordListMatching.replacement = undefined;
    await this.recordListChoice.choose(listId);
  }

  protected onUploadFile({ file, matches, replacement }: RecordListUploadRequest): void {
    const listId = this.recordListChoice.listId();
    // Must run before the replacement is cleared, because findOperation compares the request with
    // the stored object. In the reverse order, every replacement would look cancelled and be
    // appended.
    const operation = this.findOperation(listId, replacement);
    this.recordListMatching.replacement = undefined;
    this.recordListImporter.import({ operation, listId, file, matches });
  }

  protected async onAppendRecordListClick(listId: string): Promise<void> {
    // Asks only if the list is in use. For an unused list, the right side isn't evaluated and no
    // dialog opens.
    const isConfirmed = !this.isUsed(listId) || (await this.confirmAction('add', listId));
    if (!isConfirmed) return;
    void this.onRecordListChanged(listId);
    this.listUpload()?.showFileUpload();
    this.analytics.sendAddMoreRecordListEvent();
  }

  protected async onReplaceRecordListClick(listId: string): Promise<void> {
    const isConfirmed = !this.isUsed(listId) || (await this.confirmAction('replace', listId));
    if (!isConfirmed) return;
    // Clears any earlier replacement synchronously, so the new one has to be stored after this
    // call. Stored before it, the new one would be lost at once.
    void this.onRecordListChanged(listId);
    const replacement = { listId };
    // The stored object and the one given to the upload component must be the same instance, since
    // findOperation compares them by identity.
    this.recordListMatching.replacement = replacement;
    this.listUpload()?.showFileUpload(replacement);
  }

  protected async onDeleteRecordListClick(listId: string): Promise<void> {
    const confirmation = this.confirmAction('delete', listId);
    // Sent while the dialog is open, so the event also covers deletions that the user then
    // cancels.
    this.analytics.sendDeleteRecordListEvent();
    if (!(await confirmation)) return;
    // Taken before the deletion starts, so the check below doesn't depend on what happens to the
    // selection during the await.
    const wasSelected = this.recordListChoice.listId() === listId;
    const isDeleted = await this.recordListsController.deleteList(listId);
    // A false result leaves the selection and the campaigns as they were.
    if (!isDeleted) {
      this.toastNotificationsService.openWarning('Failed to delete record list');
      return;
    }
    // Returns the step to a new list, so that the next upload has the operation 'create' instead
    // of pointing to the deleted list.
    if (wasSelected) void this.onRecordListChanged(NEW_LIST_ID);
    void this.campaignsService.refresh();
    this.toastNotificationsService.openSuccess('Record list deleted successfully');
  }

  protected async onDownloadRecordListClick({
    id,
    name,
  }: {
    id: string;
    name: string;
  }): Promise<void> {
    try {
      const { blob } = await this.recordListsController.getListFile(id);
      this.fileLoader.downloadBlob(blob, { fileName: `${name}.csv` });
    } catch (error) {
      console.error('[CampaignEditorStepListsComponent.onDownload]:', id, toLoggedError(error));
      this.toastNotificationsService.openDefaultError();
      return;
    }
    // Only successful exports are counted, because the catch block returns.
    this.analytics.sendExportRecordListEvent();
  }

  private findOperation(listId: string, replacement?: Replacement): ListImportJob['operation'] {
    if (listId === NEW_LIST_ID) return 'create';
    // Compares identity, not content. If list 'a' was to be replaced but the user has since
    // selected a list again, the stored value is undefined, differs from the request's object, and
    // the file is appended. Without any replacement both sides are undefined, and the check of the
    // list id below leads to 'append'.
    const isReplaceCancelled = replacement !== this.recordListMatching.replacement;
    return replacement?.listId === listId && !isReplaceCancelled ? 'replace' : 'append';
  }

  private isUsed(listId: string): boolean {
    // A list without a usage entry and one with an empty entry both count as unused.
    return !!this.recordListsQuery.getValue().usage[listId]?.length;
  }

  private confirmAction(action: RecordListAction, listId: string): Promise<boolean> {
    return this.modalService.ask({
      title: recordListActionTitle(action),
      description: recordListActionDescription(action, this.isUsed(listId)),
      confirmText: 'Continue',
      cancelText: 'Cancel',
    });
  }
}
