/*
 * Switches between a screen for choosing a file and a screen for mapping its columns, depending on
 * whether `RecordListMatching` holds a file. A chosen file is validated in `openFile` and then
 * handed to that service, which parses it. Changes to the mapping go back to the service as well,
 * so the state outlives either screen. Confirming closes the file in the service and emits a
 * single request with the file, its matches and the list to replace, if there is one.
 */
import {
  booleanAttribute,
  Component,
  computed,
  inject,
  input,
  output,
  viewChild,
} from '@angular/core';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { validateFile } from '@core/utils/file-utils.model';
import {
  MAX_SIZE_MB,
  type RecordListColumnMatch,
  recordListFileExtensions,
} from '@data/record-lists/record-list.model';
import { MappingScreenComponent } from './mapping-screen.component';
import { RecordListCreatingScreenComponent } from './record-list-creating-screen.component';
import { RecordListMatching } from './record-list-matching';
import type { ChosenFile, RecordListUploadRequest, Replacement } from './record-list-upload.model';

/**
 * A megabyte counts as 2 ** 20 = 1,048,576 bytes here, so a limit of 10 MB, for instance, would
 * allow 10,485,760 bytes.
 */
const fileRules = {
  allowedExtensions: recordListFileExtensions,
  maxSizeBytes: MAX_SIZE_MB * 2 ** 20,
};
/**
 * The keys have to match the error codes that `validateFile` returns, because `openFile` looks up
 * the message by that code.
 */
const fileErrors = {
  format: 'Invalid file format. Please upload a CSV file',
  size: `File size exceeds ${MAX_SIZE_MB} MB. Please select a smaller file`,
};

/** Lets the user choose a file and map its columns before the import. */
@Component({
  selector: 'app-record-list-upload',
  imports: [MappingScreenComponent, RecordListCreatingScreenComponent],
  template: `
    @if (shownFile(); as mapped) {
      <app-record-list-mapping-screen
        [fileName]="mapped.file.name"
        [metadata]="mapped.columns"
        [matches]="mapped.matches"
        [noteAutoMap]="mapped.noteAutoMap"
        [isExternalLoading]="matching.isParsing()"
        [extensions]="extensions"
        (matchesChange)="matching.change({ matches: $event })"
        (noteAutoMapChange)="matching.change({ noteAutoMap: $event })"
        (upload)="openFile({ file: $event, replacement: mapped.replacement })"
        (confirm)="confirmMatches(mapped, $event)"
        (cancelUpload)="cancel()"
      />
    } @else {
      <app-record-list-creating-screen
        [isEmpty]="isEmpty()"
        [dragError]="dragError()"
        [isImportingProgress]="matching.isParsing() || isExternalImportingProgress()"
        [extensions]="extensions"
        (dragFile)="dragFile.emit($event)"
        (upload)="openFile($event)"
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
  /** True if no saved record list is selected. The uploaded file then becomes a new list. */
  readonly isEmpty = input(false, { transform: booleanAttribute });
  /** Whether the user is dragging a file that isn't a CSV file. */
  readonly dragError = input(false, { transform: booleanAttribute });
  /**
   * While this is true, the creating screen shows the progress, even if a mapped file is waiting
   * in `matching`.
   */
  readonly isExternalImportingProgress = input(false, { transform: booleanAttribute });

  /** Emits the media types of the dragged files, and null when the drag ends. */
  readonly dragFile = output<string[] | null>();
  /**
   * Emitted once a file has passed validation and `matching` has received it. It doesn't mean that
   * the file could be parsed.
   */
  readonly fileOpened = output();
  readonly upload = output<RecordListUploadRequest>();
  readonly cancelUpload = output();

  private readonly toastNotificationsService = inject(ToastNotificationsService);
  protected readonly matching = inject(RecordListMatching);
  /**
   * Undefined while the mapping screen is shown, because the template renders only one of the two
   * screens.
   */
  private readonly creatingScreen = viewChild(RecordListCreatingScreenComponent);

  protected readonly extensions = recordListFileExtensions;
  protected readonly shownFile = computed(() =>
    this.isExternalImportingProgress() ? null : this.matching.file(),
  );

  /** Opens the file dialog of the operating system. */
  showFileUpload(replacement?: Replacement): void {
    // Does nothing during the mapping, when there is no creating screen.
    this.creatingScreen()?.showFileUpload(replacement);
  }

  /**
   * Both screens end up here. The mapping screen emits only a file, so the template adds the
   * replacement of the file that is being mapped.
   */
  protected openFile(chosenFile: ChosenFile): void {
    // A rejected file never reaches `matching`, so a mapping that is already open stays as it was.
    const fileError = validateFile(chosenFile.file, fileRules);
    if (fileError) {
      this.toastNotificationsService.openError(fileErrors[fileError]);
      return;
    }
    this.matching.open(chosenFile);
    this.fileOpened.emit();
  }

  protected confirmMatches(
    { file, replacement }: ChosenFile,
    matches: readonly RecordListColumnMatch[],
  ): void {
    // A double click calls this method twice, but the file must be imported only once.
    const isStillOpen = this.matching.file()?.file === file;
    // The files are compared by identity, so this also ignores a confirmation for a file that
    // another one has replaced in the meantime.
    if (!isStillOpen) return;
    // Has to happen in the same call as the check above. After it, `matching` no longer returns
    // this file, and the second click stops at the check.
    this.matching.closeForImport();
    this.upload.emit({ file, replacement, matches });
  }

  /**
   * While a file is being parsed or mapped, this drops the file and stays on the upload.
   * Otherwise, the parent is told to cancel. During an external import `shownFile` is null, so the
   * parent is told then too, unless a file is being parsed.
   */
  protected cancel(): void {
    if (this.matching.isParsing() || this.shownFile()) this.matching.close();
    else this.cancelUpload.emit();
  }
}
