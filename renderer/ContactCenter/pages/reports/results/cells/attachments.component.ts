/*
 * Shows a message's attachments in a report cell and downloads them on request. Each download
 * method reads the current `attachments` input and wraps its work in a callback for
 * `downloadOrShowError`, which turns a failure into a log entry and a toast. The whole set is
 * requested from `MessagesController` under a zip file name, while a single file needs a link from
 * that controller first, which `FileLoader` then downloads.
 */
import { booleanAttribute, Component, inject, input } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { FileLoader } from '@core/utils/file-loader.service';
import { normalizePhone } from '@core/utils/phone-utils.model';
import { FileSizePipe } from '@core/utils/pipes/file-size.pipe';
import { MessagesController } from '@data/messages/messages.controller';
import type { AttachmentsValue, ReportAttachment } from '@data/reports/log-cells.model';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { TertiaryButtonComponent } from '@ui-kit/buttons/tertiary-button.component';
import {
  IconDownloadComponent,
  IconFileComponent,
  IconImageComponent,
} from '@ui-kit/icons/icons.component';
import { AttachmentItemComponent } from './attachment-item.component';
import { CellMenuComponent } from './cell-menu.component';
import { EmptyMarkComponent } from './empty-mark.component';
import { ReportActions } from './report-actions.service';

/** Lists the files attached to a message, with a menu to download one or all of them. */
@Component({
  selector: 'app-attachments',
  imports: [
    AttachmentItemComponent,
    CellMenuComponent,
    EmptyMarkComponent,
    FileSizePipe,
    IconDownloadComponent,
    IconFileComponent,
    IconImageComponent,
    IconLabelDirective,
    TertiaryButtonComponent,
  ],
  templateUrl: './attachments.component.html',
  styleUrl: './attachments.component.scss',
})
export class AttachmentsComponent {
  readonly attachments = input.required<AttachmentsValue>();
  readonly wide = input(false, { transform: booleanAttribute });

  private readonly fileLoader = inject(FileLoader);
  private readonly messagesController = inject(MessagesController);
  private readonly toast = inject(ToastNotificationsService);
  protected readonly actions = inject(ReportActions);

  protected downloadAll(): Promise<void> {
    const { requestGuid, clientAdress } = this.attachments();
    // The client's number becomes part of the archive's name. A missing address is replaced by an
    // empty string, so that a message without one can still be downloaded.
    const phone = normalizePhone(clientAdress ?? '', { omitPlus: true });
    return this.downloadOrShowError(async () => {
      await this.messagesController.downloadAttachments(requestGuid, `${phone}_attachments.zip`);
    });
  }

  protected downloadItem({ fileName }: ReportAttachment): Promise<void> {
    const { requestGuid } = this.attachments();
    // The link is requested inside the callback, at the time of the click, so that a failure to
    // get the link and a failure to load the file end in the same toast.
    return this.downloadOrShowError(async () =>
      this.fileLoader.download(
        await this.messagesController.getAttachmentLink(requestGuid, fileName),
      ),
    );
  }

  /**
   * Takes a function instead of a promise, so that errors thrown before the first `await` are
   * caught too. The returned promise also resolves after a failure, so callers can't use it to
   * tell whether the download worked.
   */
  private async downloadOrShowError(download: () => Promise<unknown>): Promise<void> {
    try {
      // Without this `await`, a rejected download would skip the `catch` block and the user would
      // see no message.
      await download();
    } catch (error) {
      console.error('[AttachmentsComponent.download]:', toLoggedError(error));
      this.toast.openError(
        'Unable to download the MMS file. Please try again later or contact support for assistance.',
      );
    }
  }
}
