/*
 * Opens the file dialog through a hidden file field and emits the chosen file. The parent calls
 * `open`, the browser reports the choice with a `change` event, and the handler then emits the
 * file and empties the field.
 */
import { Component, computed, type ElementRef, input, output, viewChild } from '@angular/core';
import { extensionsText } from '@core/utils/file-utils.model';

/** Lets the user pick a file in the system's file dialog. */
@Component({
  selector: 'app-file-chooser',
  template: `
    <input
      #field
      type="file"
      hidden
      [accept]="accept()"
      [attr.aria-label]="label()"
      (change)="emitChosenFile()"
    />
  `,
  host: { hidden: '' },
})
export class FileChooserComponent {
  readonly label = input.required<string>();
  readonly extensions = input.required<readonly string[]>();
  readonly chosen = output<File>();

  /**
   * Browsers treat this as a hint for the dialog, so `chosen` can still emit a file with another
   * extension.
   */
  protected readonly accept = computed(() => extensionsText(this.extensions()));
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');

  /**
   * Call this while handling a user action such as a click, because browsers can block the dialog
   * otherwise.
   */
  open(): void {
    this.field().nativeElement.click();
  }

  protected emitChosenFile(): void {
    const field = this.field().nativeElement;
    // Must be read before the value is cleared, which also empties the file list.
    const [chosenFile] = field.files ?? [];
    field.value = ''; // Lets the user choose the same file again
    if (chosenFile) this.chosen.emit(chosenFile);
  }
}
