import {
  Component,
  type ElementRef,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { type ControlValueAccessor, NG_VALUE_ACCESSOR } from '@angular/forms';
import { toLoggedError } from '@core/http/logged-error.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { extensionsText } from '@core/utils/file-utils.model';
import { readAsDataUrl } from '@core/utils/read-file.model';
import { UserIconComponent } from '@data/people/user-icon.component';
import { IconTrashComponent } from '@ui-kit/icons/icons.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { IconCameraComponent } from '../icons/members-icons.component';

export const FILE_SIZE_LIMIT_MB = 2;

/** `maxSize` is in MB. */
export type AvatarError = { fileSize: { maxSize: number } };

/**
 * A form control for a member's picture. Its value is the URL of the stored picture, a new file, or
 * null for no picture.
 */
@Component({
  selector: 'app-avatar-editor',
  imports: [IconCameraComponent, IconTrashComponent, TooltipDirective, UserIconComponent],
  template: `
    <app-user-icon size="adaptive-large" [imageUrl]="picture()" [name]="name()" />
    <button
      type="button"
      class="choose"
      appTooltipPosition="bottom"
      [attr.aria-label]="(picture() ? 'Replace' : 'Add') + ' picture'"
      [appTooltip]="picture() ? 'Replace' : 'Add'"
      (click)="field.click()"
    >
      <app-icon-camera class="icon--24px" />
    </button>
    @if (picture()) {
      <button
        type="button"
        class="remove"
        aria-label="Delete picture"
        appTooltip="Delete"
        appTooltipPosition="bottom"
        (click)="removePicture()"
      >
        <app-icon-trash class="icon--16px" />
      </button>
    }
    <input
      #field
      hidden
      type="file"
      aria-label="Picture"
      [accept]="accepted"
      (change)="chooseFile(field.files)"
    />
  `,
  styleUrl: './avatar-editor.component.scss',
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: AvatarEditorComponent, multi: true }],
})
export class AvatarEditorComponent implements ControlValueAccessor {
  /** The member's name. Its initials are shown if there is no picture. */
  readonly name = input('');
  readonly avatarError = output<AvatarError>();

  private readonly toastNotificationsService = inject(ToastNotificationsService);
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');
  protected readonly accepted = extensionsText(['png', 'jpeg', 'jpg', 'gif', 'tif', 'bmp']);
  /** The URL of the visible picture. */
  protected readonly picture = signal<string | null>(null);
  private reportPicture: (picture: File | null) => void = () => undefined;

  /** Receives a file instead of a URL if the form reopens after a failed save. */
  writeValue(picture: unknown): void {
    if (typeof picture === 'string') this.picture.set(picture);
    else if (picture instanceof File) void this.showPreview(picture);
  }

  registerOnChange(reportPicture: (picture: File | null) => void): void {
    this.reportPicture = reportPicture;
  }

  registerOnTouched(): void {
    // Not needed, because no error message depends on whether this field was touched.
  }

  protected async chooseFile(files: FileList | null): Promise<void> {
    const [file] = files ?? [];
    this.field().nativeElement.value = ''; // Lets the user choose the same file again
    if (!file) return;
    if (file.size > FILE_SIZE_LIMIT_MB * 1024 ** 2) {
      this.avatarError.emit({ fileSize: { maxSize: FILE_SIZE_LIMIT_MB } });
      return;
    }
    try {
      // Copied, because the user may delete the file before saving.
      const copyInMemory = new File([await file.arrayBuffer()], file.name, { type: file.type });
      await this.showPreview(copyInMemory);
      this.reportPicture(copyInMemory);
    } catch (error) {
      console.error('[AvatarEditorComponent.chooseFile]:', toLoggedError(error));
      this.toastNotificationsService.openDefaultError();
    }
  }

  protected removePicture(): void {
    this.picture.set(null);
    this.reportPicture(null);
  }

  private async showPreview(file: File): Promise<void> {
    this.picture.set(await readAsDataUrl(file));
  }
}
