/*
 * Shows one attached file as a picture or a file icon, or just a loader while `loading` is set.
 * The parent passes in the file's data and any error that concerns all files, and the component
 * adds its own check of the single file's size. Deleting only emits an event, so the parent has to
 * remove the file from its list.
 */
import { booleanAttribute, Component, computed, input, output, viewChild } from '@angular/core';
import { ALLOWED_UPLOAD_SIZE_IN_BYTES } from '@core/limits/message-limits.model';
import { formatFileSize, isImageFile } from '@core/utils/file-utils.model';
import { FileNamePipe } from '@core/utils/pipes/file-name.pipe';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { PictureDirective } from '@ui-kit/directives/picture.directive';
import { FileIconComponent } from '@ui-kit/files/file-icon.component';
import { IconCloseComponent } from '@ui-kit/icons/icons.component';
import { InlineLoaderSComponent } from '@ui-kit/loaders/inline-loader.component';
import { escapeHtml } from '@ui-kit/markup/escape-html.model';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';

/** A file attached to the unsent message, with a button that removes the file. */
@Component({
  selector: 'app-message-editor-attachment-item',
  imports: [
    FileIconComponent,
    FileNamePipe,
    IconCloseComponent,
    IconLabelDirective,
    InlineLoaderSComponent,
    PictureDirective,
    TooltipDirective,
  ],
  template: `
    @if (loading()) {
      <app-inline-loader-s />
    } @else {
      <div class="file" [class.error]="error()" [appTooltip]="error()" appTooltipVariant="error">
        @if (isImage()) {
          <img [appPicture]="fileUrl()" [alt]="fileName()" />
        }
        @if (!isImage() || picture()?.isBroken()) {
          <app-file-icon [fileName]="fileName()" [sizeBytes]="fileSizeBytes()" />
        }
      </div>
      <span class="name" [appTooltip]="escapeHtml(fileName())">{{
        fileName() | fileName: 20
      }}</span>
      <button type="button" class="circle selected" appIconLabel="Delete" (click)="delete.emit()">
        <app-icon-close />
      </button>
    }
  `,
  styleUrl: './message-editor-attachment-item.component.scss',
})
export class MessageEditorAttachmentItemComponent {
  readonly fileName = input('');
  readonly fileUrl = input('');
  readonly fileSizeBytes = input(0);
  /**
   * The limit for this single file. A parent that doesn't set it gets the general upload limit.
   */
  readonly maxFileSizeBytes = input(ALLOWED_UPLOAD_SIZE_IN_BYTES);
  /** An error that affects all attached files, for example that their total size is too large. */
  readonly errorText = input<string | null>(null);
  readonly loading = input(false, { transform: booleanAttribute });
  readonly delete = output();

  /**
   * Undefined while no image is rendered, hence the `?.` in the template. A broken image stays in
   * the template next to the file icon: if it were removed, this query would become undefined and
   * the icon would disappear again.
   */
  protected readonly picture = viewChild(PictureDirective);
  /**
   * The template can reach only members of the class, so the imported function is exposed here.
   * The tooltip text needs it, whereas Angular inserts the visible name as plain text anyway.
   */
  protected readonly escapeHtml = escapeHtml;
  /**
   * Decided from the file name alone, without looking at the content.
   */
  protected readonly isImage = computed(() => isImageFile(this.fileName()));
  /**
   * The error for all files wins over the one for this file. Null means no error, which also
   * removes the error style.
   */
  protected readonly error = computed(() => {
    const errorForAllFiles = this.errorText();
    if (errorForAllFiles) return errorForAllFiles;
    // A file of exactly the maximum size is still accepted.
    if (this.fileSizeBytes() <= this.maxFileSizeBytes()) return null;
    const limit = formatFileSize(this.maxFileSizeBytes());
    return `File size exceeded. Your file should be less than ${limit}`;
  });
}
