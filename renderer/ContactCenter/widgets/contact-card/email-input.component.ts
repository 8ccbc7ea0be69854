/*
 * Passes its inputs on to a general inline text field and re-emits the events of that field under
 * e-mail names, so it keeps no typed text or editing state of its own. Saving and deleting are
 * left to whoever listens to the outputs. The one value worked out here is the link behind the
 * mail button.
 */
import { booleanAttribute, Component, computed, input, output } from '@angular/core';
import { MatTooltip } from '@angular/material/tooltip';
import { toMailLink } from '@core/utils/text-utils.model';
import { TertiaryButtonComponent } from '@ui-kit/buttons/tertiary-button.component';
import { IconMailComponent } from '@ui-kit/icons/icons.component';
import type { RecordId } from '@ui-kit/inputs/input.model';
import { TextInputInlineComponent } from '@ui-kit/inputs/text-input-inline.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';

/** Shows an e-mail address that can be edited in place, and a button for writing an e-mail. */
@Component({
  selector: 'app-email-input',
  imports: [
    IconMailComponent,
    MatTooltip,
    TertiaryButtonComponent,
    TextInputInlineComponent,
    TooltipDirective,
  ],
  template: `
    <app-text-input-inline
      type="email"
      aria-label="Email"
      deleteConfirmationText="Delete email?"
      [appTooltip]="tooltip()"
      [text]="email()"
      [recordId]="recordId()"
      [unsavedText]="unsavedEmail()"
      [edit]="edit()"
      [placeholder]="placeholder()"
      [allowDelete]="allowDelete()"
      [readonly]="readonly()"
      [disabled]="disabled()"
      [loading]="loading()"
      [error]="error()"
      closeUnchanged
      (editChange)="editChange.emit($event)"
      (textChange)="emailChange.emit($event)"
      (save)="save.emit($event)"
      (undoChanges)="undoChanges.emit()"
      (delete)="delete.emit($event)"
    >
      @if (email()) {
        <a
          app-tertiary-button
          target="_blank"
          aria-label="Email"
          matTooltip="Email"
          matTooltipPosition="left"
          [matTooltipShowDelay]="1000"
          [href]="link()"
        >
          <app-icon-mail />
        </a>
      }
    </app-text-input-inline>
  `,
})
export class EmailInputComponent {
  /**
   * An empty string means that there is no address, and the mail button isn't rendered then.
   */
  readonly email = input('');
  /**
   * The id of the person who has this address. When the id changes, the typed text is discarded.
   */
  readonly recordId = input<RecordId>(null);
  /** An address that the user typed earlier but didn't save. The editor opens with this address. */
  readonly unsavedEmail = input<string | null>(null);
  /**
   * Because of `booleanAttribute`, a bare attribute without a value counts as true, while the
   * string "false" counts as false. The other boolean inputs work in the same way.
   */
  readonly edit = input(false, { transform: booleanAttribute });
  readonly placeholder = input('');
  readonly allowDelete = input(false, { transform: booleanAttribute });
  readonly readonly = input(false, { transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly tooltip = input<string | null>(null);
  readonly loading = input(false, { transform: booleanAttribute });
  readonly error = input<string | null>(null);

  readonly editChange = output<boolean>();
  /**
   * Carries the text just as the field emits it. Unlike in the phone editor, nothing is normalized
   * on the way, and the same holds for `save` and `delete`.
   */
  readonly emailChange = output<string>();
  readonly save = output<string>();
  readonly undoChanges = output();
  readonly delete = output<string>();

  /**
   * A computed signal is evaluated only when it is read. The template reads this one inside the
   * check for `email()`, so `toMailLink` isn't called for an empty address.
   */
  protected readonly link = computed(() => toMailLink(this.email()));
}
