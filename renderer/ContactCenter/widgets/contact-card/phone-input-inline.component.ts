import { booleanAttribute, Component, inject, input, output, viewChild } from '@angular/core';
import { normalizePhone } from '@core/utils/phone-utils.model';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { TertiaryButtonComponent } from '@ui-kit/buttons/tertiary-button.component';
import { IconPhoneComponent } from '@ui-kit/icons/icons.component';
import type { RecordId } from '@ui-kit/inputs/input.model';
import { TextInputInlineComponent } from '@ui-kit/inputs/text-input-inline.component';
import { ClientAnalyticsService } from './client-analytics.service';

/** An inline editor for a phone number or an extension. Emits only the digits and a leading "+". */
@Component({
  selector: 'app-phone-input-inline',
  imports: [
    IconLabelDirective,
    IconPhoneComponent,
    TertiaryButtonComponent,
    TextInputInlineComponent,
  ],
  template: `
    <app-text-input-inline
      [type]="isExtension() ? 'extension' : 'phone'"
      [aria-label]="isExtension() ? 'Extension' : 'Phone number'"
      [text]="phone()"
      [recordId]="recordId()"
      [unsavedText]="unsavedPhone()"
      [edit]="edit()"
      [placeholder]="placeholder()"
      [allowDelete]="allowDelete()"
      [deleteConfirmationText]="isExtension() ? 'Delete extension?' : 'Delete number?'"
      [deleteDisabled]="deleteDisabled()"
      [deleteDisabledTooltip]="deleteDisabledTooltip()"
      [readonly]="readonly()"
      [loading]="loading()"
      [hover]="hover()"
      [focusIfEdit]="focusIfEdit()"
      [minLength]="1"
      [error]="error()"
      [closeUnchanged]="!newContact()"
      (editChange)="toggleEdit.emit($event)"
      (textChange)="phoneChange.emit(normalizePhone($event))"
      (save)="save.emit(normalizePhone($event))"
      (undoChanges)="undoChanges.emit()"
      (delete)="delete.emit(normalizePhone($event))"
    >
      @if (phone() && !newContact()) {
        <button
          app-tertiary-button
          type="button"
          appIconLabel="Call"
          matTooltipPosition="left"
          [disabled]="callButtonDisabled()"
          (click)="call()"
        >
          <app-icon-phone />
        </button>
      }
    </app-text-input-inline>
  `,
})
export class PhoneInputInlineComponent {
  readonly phone = input('');
  /** The id of the person who has this number. When the id changes, the typed text is discarded. */
  readonly recordId = input<RecordId>(null);
  /** A number that the user typed earlier but didn't save. The editor opens with this number. */
  readonly unsavedPhone = input<string | null>(null);
  readonly isExtension = input(false, { transform: booleanAttribute });
  readonly edit = input(false, { transform: booleanAttribute });
  readonly placeholder = input('');
  readonly allowDelete = input(false, { transform: booleanAttribute });
  readonly deleteDisabled = input(false, { transform: booleanAttribute });
  readonly deleteDisabledTooltip = input<string | null>(null);
  readonly readonly = input(false, { transform: booleanAttribute });
  readonly loading = input(false, { transform: booleanAttribute });
  /** Shows the buttons as if the pointer were over the field. */
  readonly hover = input(false, { transform: booleanAttribute });
  readonly focusIfEdit = input(false, { transform: booleanAttribute });
  /** Whether the client hasn't been saved yet. If so, the call button is hidden. */
  readonly newContact = input(false, { transform: booleanAttribute });
  readonly callButtonDisabled = input(false, { transform: booleanAttribute });
  readonly error = input<string | null>(null);

  readonly callButtonClick = output();
  readonly phoneChange = output<string>();
  readonly save = output<string>();
  readonly undoChanges = output();
  readonly delete = output<string>();
  readonly toggleEdit = output<boolean>();

  private readonly clientAnalytics = inject(ClientAnalyticsService);
  private readonly field = viewChild.required(TextInputInlineComponent);
  protected readonly normalizePhone = (text: string) => normalizePhone(text);

  /** Opens the editor and focuses its field. */
  focus(): void {
    this.field().onEdit(true);
  }

  protected call(): void {
    this.callButtonClick.emit();
    this.clientAnalytics.sendEvent('Call_Contact_Field');
  }
}
