import { Component, inject } from '@angular/core';
import { MAT_DIALOG_DATA, type MatDialog, MatDialogRef } from '@angular/material/dialog';
import type { Observable } from 'rxjs';
import { ModalContentComponent } from './modal-content.component';
import type { ModalProperties } from './modal.service';

/**
 * Asks for confirmation in a separate dialog, not in the shared dialog of `ModalService`. The
 * result is true or false, or undefined after Escape or a click outside.
 */
@Component({
  selector: 'app-confirmation-modal',
  imports: [ModalContentComponent],
  template: `
    <app-modal-content
      idPrefix="confirmation"
      [properties]="properties"
      (answered)="dialog.close($event === 'confirmed')"
    />
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      width: 576px;
      max-width: 100%;
      max-height: inherit;

      @media (max-width: 1600px) {
        width: 480px;
      }
    }
  `,
})
export class ConfirmationModalComponent {
  protected readonly properties = inject<ModalProperties>(MAT_DIALOG_DATA);
  protected readonly dialog =
    inject<MatDialogRef<ConfirmationModalComponent, boolean>>(MatDialogRef);
}

/** Opens the dialog. Emits true if the user confirms, and false or undefined otherwise. */
export function openConfirmation(
  dialog: MatDialog,
  properties: ModalProperties,
): Observable<boolean | undefined> {
  return dialog
    .open<ConfirmationModalComponent, ModalProperties, boolean>(ConfirmationModalComponent, {
      data: properties,
      ariaLabelledBy: 'confirmation-title',
      ariaDescribedBy: 'confirmation-description',
      autoFocus: 'dialog',
      maxWidth: '100%',
    })
    .afterClosed();
}
