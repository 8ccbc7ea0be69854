/*
 * Reads the attached files of one interaction from the upload service and derives the counter, the
 * total size and the error state from them. The component holds no copy of the list: a click on
 * "Delete" goes back to the service with the file's position. While a file is being read, a
 * loading item follows the finished ones, so the panel is visible even before the first file is
 * ready.
 */
import { Component, computed, inject, input } from '@angular/core';
import {
  ALLOWED_UPLOAD_FILES_COUNT,
  ALLOWED_UPLOAD_SIZE_IN_BYTES,
} from '@core/limits/message-limits.model';
import { FileSizePipe } from '@core/utils/pipes/file-size.pipe';
import { FileUploadService } from '@data/interactions/file-upload.service';
import { ClickGuardDirective } from '@ui-kit/directives/click-guard.directive';
import { HScrollDirective } from '@ui-kit/scroll/scroll-edges.directive';
import { ScrollbarComponent } from '@ui-kit/scroll/scrollbar.component';
import { MessageEditorAttachmentItemComponent } from './message-editor-attachment-item.component';
import { getTotalSize } from './message-editor.model';

/** Shows the files attached to the unsent message, their number and their total size. */
@Component({
  selector: 'app-message-editor-attachments',
  imports: [
    ClickGuardDirective,
    FileSizePipe,
    HScrollDirective,
    MessageEditorAttachmentItemComponent,
    ScrollbarComponent,
  ],
  template: `
    @if (files().length > 0 || isReading()) {
      <p>
        @if (files().length > 0) {
          {{ files().length }}&thinsp;of&thinsp;{{ maxCount }} attachments •
          <span [class.error]="isTooLarge()">{{ totalSize() | fileSize }}</span>/{{
            maxSize | fileSize
          }}
        } @else {
          Uploading attachments
        }
      </p>
      <app-scrollbar appHScroll>
        <div class="files">
          @for (file of files(); track file.blobUrl) {
            <app-message-editor-attachment-item
              [appClickGuard]="[$index]"
              [fileName]="file.name"
              [fileUrl]="file.blobUrl"
              [fileSizeBytes]="file.sizeBytes"
              [errorText]="isTooLarge() ? 'Attachment size must be under 500 KB' : null"
              (delete)="
                fileUploadService.removeContactCacheFileById(interactionId(), files().indexOf(file))
              "
            />
          }
          @if (isReading()) {
            <app-message-editor-attachment-item loading />
          }
        </div>
      </app-scrollbar>
    }
  `,
  styles: `
    p {
      margin: 0;
      padding: var(--space-s) var(--space-m) 0;
      color: var(--text-muted);
      font: var(--text-small);
    }
    .error {
      color: var(--text-error);
    }
    .files {
      display: flex;
      gap: var(--space-xs);
      width: max-content;
      padding: var(--space-s) var(--space-s) 24px; /* The counter lies below the names. */
    }
  `,
})
export class MessageEditorAttachmentsComponent {
  protected readonly fileUploadService = inject(FileUploadService);

  /**
   * Selects whose files are shown and removed. When it changes, the computed values below follow,
   * because they all depend on it directly or through `files`.
   */
  readonly interactionId = input.required<string>();

  protected readonly maxCount = ALLOWED_UPLOAD_FILES_COUNT;
  protected readonly maxSize = ALLOWED_UPLOAD_SIZE_IN_BYTES;
  protected readonly isReading = computed(() =>
    this.fileUploadService.isReadingFile(this.interactionId()),
  );
  /**
   * Falls back to an empty list if the service has nothing stored for the interaction, so the
   * template and the total size need no null check. The position sent on deletion is looked up in
   * this same list, so its order must stay that of the service.
   */
  protected readonly files = computed(
    () => this.fileUploadService.getContactCache(this.interactionId())?.files ?? [],
  );
  protected readonly totalSize = computed(() => getTotalSize(this.files()));
  /**
   * The same limit applies to the total and, by default, to each single file. Two files of 60% of
   * the limit each pass their own check, but together they reach 120%, so both items show the
   * error. A total that equals the limit is accepted.
   */
  protected readonly isTooLarge = computed(() => this.totalSize() > this.maxSize);
}
