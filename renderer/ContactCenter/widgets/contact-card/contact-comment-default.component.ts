import { booleanAttribute, Component, input, output } from '@angular/core';
import { TextInputInlineComponent } from '@ui-kit/inputs/text-input-inline.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { type ContactCommentTab, ContactCommentMaxLength } from './contact-comment.model';

/** The editor of a client's comment. */
@Component({
  selector: 'app-contact-comment-default',
  imports: [TextInputInlineComponent, TooltipDirective],
  template: `
    @if (!titleHidden()) {
      <h5>{{ tab().label }}</h5>
    }
    <app-text-input-inline
      type="multiline"
      deleteConfirmationText="Delete comment?"
      allowDelete
      focusIfEdit
      [aria-label]="tab().label"
      [appTooltip]="tab().disabled ? tab().tooltipForDisabled : tab().tooltip"
      [text]="tab().text"
      [recordId]="activeContact()"
      [edit]="edit()"
      [placeholder]="tab().disabled ? 'Not defined' : 'Add comment...'"
      [maxLength]="maxLength"
      [loading]="tab().loading"
      [disabled]="tab().disabled"
      (save)="save.emit($event)"
      (delete)="delete.emit()"
    />
  `,
  styleUrl: './properties.scss',
})
export class ContactCommentDefaultComponent {
  /** Identifies the client. A change discards what was typed. */
  readonly activeContact = input.required<string>();
  readonly tab = input.required<ContactCommentTab>();
  readonly titleHidden = input(false, { transform: booleanAttribute });
  /** Opens the editor. */
  readonly edit = input(false, { transform: booleanAttribute });
  readonly save = output<string>();
  readonly delete = output();

  protected readonly maxLength = ContactCommentMaxLength;
}
