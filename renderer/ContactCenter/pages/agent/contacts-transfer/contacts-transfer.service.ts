import { inject, Service, signal } from '@angular/core';
import { WindowUnloadController } from '@core/platform/window-unload.controller';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { FileLoader } from '@core/utils/file-loader.service';
import { validateFile } from '@core/utils/file-utils.model';
import type { ContactsImportResult } from '@data/interactions/contacts-import.model';
import { ContactsController } from '@data/interactions/contacts.controller';
import { ModalService } from '@ui-kit/modal/modal.service';
import { formatThousands } from '@ui-kit/text/format-thousands.model';
import { firstValueFrom } from 'rxjs';

export const CLIENTS_FILE_EXTENSIONS = ['csv', 'vcf'];

const fileRules = { allowedExtensions: CLIENTS_FILE_EXTENSIONS, maxSizeBytes: 10_000_000 };
const fileErrors = {
  format: 'Invalid file format. Please upload a CSV or VCF file',
  size: 'File size exceeds 10 MB. Please select a smaller file',
};

type ImportErrors = NonNullable<ContactsImportResult['errors']>;

/** Brings clients in and out as files, and tells the user how it went, also on another page. */
@Service()
export class ContactsTransferService {
  private readonly contactsController = inject(ContactsController);
  private readonly toast = inject(ToastNotificationsService);
  private readonly modalService = inject(ModalService);
  private readonly fileLoader = inject(FileLoader);
  private readonly windowUnloadController = inject(WindowUnloadController);

  private readonly _isImporting = signal(false);
  readonly isImporting = this._isImporting.asReadonly();
  private readonly _isExporting = signal(false);
  readonly isExporting = this._isExporting.asReadonly();

  /** `force` takes only as many clients as the account has room for. */
  async importContacts(file: File, force = false): Promise<void> {
    const fileError = validateFile(file, fileRules);
    if (fileError) {
      this.toast.openError(fileErrors[fileError]);
      return;
    }
    this.setImporting(true);
    const result = await this.contactsController.importContacts(file, force);
    this.setImporting(false);
    const { errors } = result;
    if (result.success) this.tellImported(result);
    else if (!errors) this.toast.openError('File content does not match the template');
    else if (errors.importAttempt) await this.askForPart(file, errors.importAttempt);
    else if (errors.particallyImported) this.tellRejected(result, errors.particallyImported);
    else this.toast.openDefaultError();
  }

  async exportContacts(): Promise<void> {
    this._isExporting.set(true);
    const preparing = this.toast.openInfo(
      'File being prepared. Feel free to continue using the system while we get this ready for you.',
      { preventAutoclose: true },
    );
    const { blob, attachmentFileName } = await this.contactsController.exportContacts();
    this.toast.close(preparing);
    this._isExporting.set(false);
    if (!blob) {
      this.toast.openDefaultError();
      return;
    }
    const handler = () => this.fileLoader.downloadBlob(blob, { fileName: attachmentFileName });
    this.toast.openSuccess('Your export file with clients is ready!', {
      action: { label: 'Download', handler },
    });
  }

  private setImporting(isImporting: boolean): void {
    this._isImporting.set(isImporting);
    this.windowUnloadController.updateBeforeUnloadValue('contacts-upload', isImporting);
  }

  private tellImported({ importedAmount, xTag = '' }: ContactsImportResult): void {
    // The first letter of the second word is U+0441, a Cyrillic one.
    this.toast.openSuccess(`${importedAmount} сlient(s) imported successfully`, {
      action: { label: 'Undo', handler: () => void this.undo(xTag) },
    });
  }

  private tellRejected(
    result: ContactsImportResult,
    { wrongAmount, tryToImportAmount, resultingFile }: Required<ImportErrors>['particallyImported'],
  ): void {
    const { blob, name: fileName } = resultingFile;
    const handler = () => this.fileLoader.downloadBlob(blob, { fileName });
    this.toast.openWarning(
      `Failed to import ${wrongAmount} of ${tryToImportAmount} contacts. Download failed entries for details and correction`,
      { action: { label: 'Download', handler } },
    );
    if (result.importedAmount > 0) this.tellImported(result);
  }

  private async askForPart(
    file: File,
    attempt: Required<ImportErrors>['importAttempt'],
  ): Promise<void> {
    const { tryToImportAmount, limitAmount, allowedToImportAmount } = attempt;
    const answer$ = this.modalService.showModal(true, {
      title: 'Import limit warning',
      description: [
        `Your import file contains ${formatThousands(tryToImportAmount)} clients, which exceeds the maximum limit of ${formatThousands(limitAmount)} clients per account.`,
        `Only the first ${formatThousands(allowedToImportAmount)} clients will be imported, as you currently have ${formatThousands(limitAmount - allowedToImportAmount)} clients in your account.`,
        'You can contact support to change the limit.\nDo you want to proceed with the import?',
      ].join(' '),
      confirmText: 'Proceed with import',
      cancelText: 'Cancel',
    });
    if ((await firstValueFrom(answer$)) === 'confirmed') await this.importContacts(file, true);
  }

  private async undo(tag: string): Promise<void> {
    const answer = await this.contactsController.undoImportContacts(tag);
    if (answer === null) this.toast.openDefaultChangesError();
    else this.toast.openSuccess('Undo successful. Clients removed');
  }
}
