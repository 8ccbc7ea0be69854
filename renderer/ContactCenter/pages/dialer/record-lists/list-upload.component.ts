import {
  booleanAttribute,
  Component,
  computed,
  DestroyRef,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { validateFile } from '@core/utils/file-utils.model';
import {
  MAX_SIZE_MB,
  type RecordListColumnMatch,
  type RecordListColumnMetadata,
  recordListFileExtensions,
} from '@data/record-lists/record-list.model';
import { RecordListsController } from '@data/record-lists/record-lists.controller';
import { finalize, type Subscription, take } from 'rxjs';
import { MappingScreenComponent } from './mapping-screen.component';
import { RecordListCreatingScreenComponent } from './record-list-creating-screen.component';
import type {
  ChosenFile,
  RecordListUploadRequest,
  RecordListUploadState,
  Replacement,
} from './record-list-upload.model';

const fileRules = {
  allowedExtensions: recordListFileExtensions,
  maxSizeBytes: MAX_SIZE_MB * 2 ** 20,
};
const fileErrors = {
  format: 'Invalid file format. Please upload a CSV file',
  size: `File size exceeds ${MAX_SIZE_MB} MB. Please select a smaller file`,
};

/** Takes a file, has its columns read, and lets the user map them before the import. */
@Component({
  selector: 'app-record-list-upload',
  imports: [MappingScreenComponent, RecordListCreatingScreenComponent],
  template: `
    @if (isMappingScreenShown() && mappedFile(); as mapped) {
      <app-record-list-mapping-screen
        [fileName]="mapped.file.name"
        [metadata]="mapped.columns"
        [isExternalLoading]="isParsing()"
        [extensions]="extensions"
        (upload)="takeFile({ file: $event, replacement: mapped.replacement })"
        (confirm)="confirmMatches(mapped, $event)"
        (cancelUpload)="cancel()"
      />
    } @else {
      <app-record-list-creating-screen
        [isEmpty]="isEmpty()"
        [dragError]="dragError()"
        [isImportingProgress]="isParsing() || isExternalImportingProgress()"
        [extensions]="extensions"
        (dragFile)="dragFile.emit($event)"
        (upload)="takeFile($event)"
        (cancelUpload)="cancel()"
      />
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      min-height: 0;

      > * {
        flex: 1;
      }
    }
  `,
})
export class ListUploadComponent {
  /** No stored list is chosen. */
  readonly isEmpty = input(false, { transform: booleanAttribute });
  /** Something else than a CSV file is dragged. */
  readonly dragError = input(false, { transform: booleanAttribute });
  readonly isExternalImportingProgress = input(false, { transform: booleanAttribute });

  /** Emits the media types of the dragged files, and null when the drag ends. */
  readonly dragFile = output<string[] | null>();
  readonly upload = output<RecordListUploadRequest>();
  readonly cancelUpload = output();
  readonly state = output<RecordListUploadState>();

  private readonly recordListsController = inject(RecordListsController);
  private readonly toastNotificationsService = inject(ToastNotificationsService);
  private readonly creatingScreen = viewChild(RecordListCreatingScreenComponent);

  protected readonly extensions = recordListFileExtensions;
  protected readonly mappedFile = signal<
    (ChosenFile & { columns: readonly RecordListColumnMetadata[] }) | null
  >(null);
  protected readonly isParsing = signal(false);
  protected readonly isMappingScreenShown = computed(
    () => !!this.mappedFile() && !this.isExternalImportingProgress(),
  );
  private parsing?: Subscription;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.parsing?.unsubscribe());
  }

  /** Opens the file chooser of the system. */
  showFileUpload(replacement?: Replacement): void {
    this.creatingScreen()?.showFileUpload(replacement);
  }

  /** A file that can't be read leaves the one before in its place. */
  protected takeFile(chosen: ChosenFile): void {
    const fileError = validateFile(chosen.file, fileRules);
    if (fileError) {
      this.toastNotificationsService.openError(fileErrors[fileError]);
      return;
    }
    this.parsing?.unsubscribe();
    this.isParsing.set(true);
    this.parsing = this.recordListsController
      .parseRecords(chosen.file)
      .pipe(
        take(1),
        finalize(() => this.isParsing.set(false)),
      )
      .subscribe({
        next: (columns) => {
          if (columns.length > 0) {
            this.mappedFile.set({ ...chosen, columns });
            this.state.emit('mapping');
          } else this.toastNotificationsService.openError("File doesn't contain any records");
        },
        error: (error: unknown) => {
          console.error('[ListUploadComponent.takeFile]:', toLoggedError(error));
          this.toastNotificationsService.openDefaultError();
        },
      });
  }

  protected confirmMatches(
    { file, replacement }: ChosenFile,
    matches: readonly RecordListColumnMatch[],
  ): void {
    this.upload.emit({ file, replacement, matches });
    this.reset();
  }

  protected cancel(): void {
    if (this.isParsing() || this.isMappingScreenShown()) this.reset();
    else this.cancelUpload.emit();
  }

  private reset(): void {
    this.parsing?.unsubscribe();
    this.mappedFile.set(null);
    this.state.emit('uploading');
  }
}
