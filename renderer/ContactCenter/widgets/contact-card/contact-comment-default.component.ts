/*
 * Wraps the inline text editor for one comment tab and keeps typed text from getting lost. Each
 * change is stored in UnsavedTexts under the id of the client and comes back as unsavedText when
 * that client is shown. Saving and deleting are only passed on as events, so the parent has to
 * carry them out and update the tab.
 */
import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { ContactCommentMaxLength } from '@core/limits/text-limits.model';
import { UnsavedTexts } from '@data/interactions/unsaved-texts';
import { TextInputInlineComponent } from '@ui-kit/inputs/text-input-inline.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import type { ContactCommentTab } from './contact-comment.model';

/** Shows the comment about a client. Clicking it opens the editor. */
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
      [allowDelete]="!tab().locked"
      [focusIfEdit]="unsavedText() === null"
      [unsavedText]="unsavedText()"
      [aria-label]="tab().label"
      [appTooltip]="tab().disabled ? tab().tooltipForDisabled : tab().tooltip"
      [text]="tab().text"
      [recordId]="activeContact()"
      [edit]="edit()"
      [placeholder]="tab().disabled ? 'Not defined' : 'Add comment...'"
      [maxLength]="maxLength"
      [loading]="tab().loading"
      [disabled]="tab().disabled"
      [readonly]="tab().locked"
      (editChange)="editChange.emit($event)"
      (textChange)="rememberTypedText($event)"
      (save)="save.emit($event)"
      (delete)="delete.emit()"
    />
  `,
  styleUrl: './properties.scss',
})
export class ContactCommentDefaultComponent {
  /** The id of the open client. */
  readonly activeContact = input.required<string>();
  readonly tab = input.required<ContactCommentTab>();
  readonly titleHidden = input(false, { transform: booleanAttribute });
  /**
   * The parent owns this state. The editor only asks for a change through editChange, so the
   * parent must set the input in response. With unsaved text present, the editor doesn't take the
   * focus when it opens.
   */
  readonly edit = input(false, { transform: booleanAttribute });
  readonly editChange = output<boolean>();
  readonly save = output<string>();
  readonly delete = output();

  private readonly unsavedTexts = inject(UnsavedTexts);
  /** The comment that the user typed but didn't save when this client was last open. */
  protected readonly unsavedText = computed(() => this.unsavedTexts.get(this.activeContact()));
  protected readonly maxLength = ContactCommentMaxLength;

  /**
   * Passes the saved text along with the typed one. A tab without text counts as an empty comment.
   */
  protected rememberTypedText(text: string): void {
    this.unsavedTexts.rememberText(this.activeContact(), text, this.tab().text ?? '');
  }
}
