/*
 * Runs the import, undo and export of clients through ContactsController and reports their outcome
 * in toasts. An import checks the file, registers an AbortController as the pending import, waits
 * for the answer and then chooses a toast or a dialog. If the account lacks room, the dialog can
 * start the same import again with force. The success toast offers an undo, which sends the tag of
 * that import back to the controller.
 */
import { computed, inject, Service, signal } from '@angular/core';
import { WindowUnloadController } from '@core/platform/window-unload.controller';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { FileLoader } from '@core/utils/file-loader.service';
import { validateFile } from '@core/utils/file-utils.model';
import { SingleRun } from '@core/utils/task-queues.model';
import type { ContactsImportResult } from '@data/interactions/contacts-import.model';
import { ContactsController } from '@data/interactions/contacts.controller';
import { ModalService } from '@ui-kit/modal/modal.service';
import { formatThousands } from '@ui-kit/text/format-thousands.model';
import { ClientAnalyticsService } from '@widgets/contact-card/client-analytics.service';
import { firstValueFrom } from 'rxjs';

/**
 * Written without a leading dot. The check in importContacts goes by these extensions and not by
 * the media types below.
 */
export const CONTACT_UPLOAD_ACCEPTED_FILE_EXT = ['csv', 'vcf'];
export const CONTACT_UPLOAD_ACCEPTED_FILE_TYPES = ['text/csv', 'text/vcard', 'text/x-vcard'];

/**
 * The size is decimal: 10 MB means 10,000,000 bytes here, not 10 * 1024 * 1024 = 10,485,760.
 */
const fileRules = { allowedExtensions: CONTACT_UPLOAD_ACCEPTED_FILE_EXT, maxSizeBytes: 10_000_000 };
/**
 * The keys are the error codes that validateFile returns, so a new code needs a message here.
 */
const fileErrors = {
  format: 'Invalid file format. Please upload a CSV or VCF file',
  size: 'File size exceeds 10 MB. Please select a smaller file',
};

/**
 * The keys are the possible answers of the dialog. Each way to leave it is reported as a different
 * event.
 */
const limitAnswerEvents = {
  confirmed: 'Proceed_Import_Contacts',
  cancelled: 'Cancel_Import_Limit',
  closed: 'Close_Import_Dialog',
} as const;

type ImportErrors = NonNullable<ContactsImportResult['errors']>;

/** Imports and exports clients as files. Shows the result in a toast, even on another page. */
@Service()
export class ContactsTransferService {
  private readonly contactsController = inject(ContactsController);
  private readonly toast = inject(ToastNotificationsService);
  private readonly modalService = inject(ModalService);
  private readonly fileLoader = inject(FileLoader);
  private readonly windowUnloadController = inject(WindowUnloadController);
  private readonly analytics = inject(ClientAnalyticsService);

  /** Aborts the running import. Null if none is running. */
  private readonly pendingImport = signal<AbortController | null>(null);
  readonly isImporting = computed(() => this.pendingImport() !== null);
  private readonly _isUndoing = signal(false);
  readonly isUndoing = this._isUndoing.asReadonly();
  private readonly _isZoneOpen = signal(false);
  /** Whether the user has opened the drop zone for importing clients. */
  readonly isZoneOpen = this._isZoneOpen.asReadonly();
  private readonly exporting = new SingleRun();
  readonly isExporting = this.exporting.isRunning;

  /** Imports clients from a file. With `force`, imports as many as the account has room for. */
  async importContacts(file: File, { force = false } = {}): Promise<void> {
    // Checked before the drop zone closes, so the user can choose another file right after an
    // error.
    const fileError = validateFile(file, fileRules);
    if (fileError) {
      this.toast.openError(fileErrors[fileError]);
      return;
    }
    this.closeZone();
    const abortController = new AbortController();
    this.setPendingImport(abortController);
    const { signal } = abortController;
    const result = await this.contactsController.importContacts(file, force, signal);
    // cancelImport has already cleared the pending import, and a newer import may have taken its
    // place. Continuing would clear that one and show a result for an import the user has
    // cancelled.
    if (signal.aborted) return;
    this.setPendingImport(null);
    // A partial import also has success false. With an importedAmount of 8 the zone stays closed,
    // and with 0 or no amount it opens again.
    const wasNothingImported = !result.success && !result.importedAmount;
    if (wasNothingImported) this.openZone(); // Lets the user try another file
    const { errors } = result;
    // The first case that fits decides. An errors object with neither of the two known entries
    // ends in the default error.
    if (result.success) this.showImportSuccess(result);
    else if (!errors) this.toast.openError('File content does not match the template');
    else if (errors.importAttempt) await this.askForPartialImport(file, errors.importAttempt);
    else if (errors.particallyImported) this.showRejectedEntries(result, errors.particallyImported);
    else this.toast.openDefaultError();
  }

  cancelImport(): void {
    this.analytics.sendEvent('Cancel_Import_Process');
    // Has to come before the next step, which drops the only reference to the controller that this
    // service keeps. The aborted signal then makes importContacts end without a toast.
    this.pendingImport()?.abort();
    this.setPendingImport(null);
  }

  openZone(): void {
    this._isZoneOpen.set(true);
  }

  closeZone(): void {
    this._isZoneOpen.set(false);
  }

  async exportContacts(): Promise<void> {
    await this.exporting.run(() => this.prepareExport());
  }

  private async prepareExport(): Promise<void> {
    // The toast has to stay for as long as the export takes, so it doesn't close by itself and is
    // closed by hand below.
    const preparationToast = this.toast.openInfo(
      'File being prepared. Feel free to continue using the system while we get this ready for you.',
      { preventAutoclose: true },
    );
    const { blob, attachmentFileName } = await this.contactsController.exportContacts();
    // Done before the blob is checked, so the notice disappears whether the export has a file or
    // not.
    this.toast.close(preparationToast);
    if (!blob) {
      this.toast.openDefaultError();
      return;
    }
    // The file is saved only when the user clicks Download. Until then this function keeps the
    // blob in memory.
    const download = () => this.fileLoader.downloadBlob(blob, { fileName: attachmentFileName });
    this.toast.openSuccess('Your export file with clients is ready!', {
      action: { label: 'Download', handler: download },
    });
  }

  /**
   * Change pendingImport only through this method. It keeps the signal and the 'contacts-upload'
   * entry for closing the window in step, so the entry doesn't outlast the import.
   */
  private setPendingImport(abortController: AbortController | null): void {
    const isImporting = abortController !== null;
    this.pendingImport.set(abortController);
    this.windowUnloadController.updateBeforeUnloadValue('contacts-upload', isImporting);
  }

  private showImportSuccess({ importedAmount, xTag = '' }: ContactsImportResult): void {
    // The first letter of "сlient(s)" is Cyrillic (U+0441), so a search for "client(s)" doesn't
    // find it.
    this.toast.openSuccess(`${importedAmount} сlient(s) imported successfully`, {
      action: { label: 'Undo', handler: () => void this.undo(xTag) },
      closed: () => this.analytics.sendEvent('Close_Successful_Import'),
    });
  }

  private showRejectedEntries(
    result: ContactsImportResult,
    { wrongAmount, tryToImportAmount, resultingFile }: Required<ImportErrors>['particallyImported'],
  ): void {
    const { blob, name: fileName } = resultingFile;
    const downloadRejectedEntries = () => {
      this.fileLoader.downloadBlob(blob, { fileName });
      this.analytics.sendEvent('Download_Import_Result');
    };
    // Entries can be rejected while others are imported, so this warning may be followed by a
    // success toast.
    this.toast.openWarning(
      `Failed to import ${wrongAmount} of ${tryToImportAmount} contacts. Download failed entries for details and correction`,
      {
        action: { label: 'Download', handler: downloadRejectedEntries },
        closed: () => this.analytics.sendEvent('Close_Failed_Import'),
      },
    );
    // If 2 of 10 entries are rejected and importedAmount is 8, the user sees both toasts, and the
    // second one offers to undo the import.
    if (result.importedAmount > 0) this.showImportSuccess(result);
  }

  private async askForPartialImport(
    file: File,
    attempt: Required<ImportErrors>['importAttempt'],
  ): Promise<void> {
    // The current number of clients isn't part of the answer, so the text derives it: with a limit
    // of 9,999 and room for 100, the account has 9,999 - 100 = 9,899 clients.
    const { tryToImportAmount, limitAmount, allowedToImportAmount } = attempt;
    const show = true;
    const answer$ = this.modalService.showModal(show, {
      title: 'Import limit warning',
      description: [
        `Your import file contains ${formatThousands(tryToImportAmount)} clients, which exceeds the maximum limit of ${formatThousands(limitAmount)} clients per account.`,
        `Only the first ${formatThousands(allowedToImportAmount)} clients will be imported, as you currently have ${formatThousands(limitAmount - allowedToImportAmount)} clients in your account.`,
        'You can contact support to change the limit.\nDo you want to proceed with the import?',
      ].join(' '),
      confirmText: 'Proceed with import',
      cancelText: 'Cancel',
    });
    const answer = await firstValueFrom(answer$);
    this.analytics.sendEvent(limitAnswerEvents[answer]);
    // Goes through the whole import again with the same file, including the check and a new
    // AbortController, so this second run can be cancelled as well. Any other answer only sends
    // its event.
    if (answer === 'confirmed') await this.importContacts(file, { force: true });
  }

  private async undo(tag: string): Promise<void> {
    this._isUndoing.set(true);
    const answer = await this.contactsController.undoImportContacts(tag);
    this._isUndoing.set(false);
    // Null stands for a failed undo, and any other answer counts as success. The event is sent
    // only after a successful undo.
    if (answer === null) {
      this.toast.openDefaultChangesError();
      return;
    }
    this.toast.openSuccess('Undo successful. Clients removed');
    this.analytics.sendEvent('Undo_Import_Notification');
  }
}
