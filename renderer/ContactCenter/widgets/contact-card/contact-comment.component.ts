import { Component, computed, input, output } from '@angular/core';
import { ContactCommentDefaultComponent } from './contact-comment-default.component';
import { ContactCommentTabsComponent } from './contact-comment-tabs.component';
import { type ContactCommentSource, toContactCommentTab } from './contact-comment.model';

/** The comment on a client, alone or beside the notes of campaigns. */
@Component({
  selector: 'app-contact-comment',
  imports: [ContactCommentDefaultComponent, ContactCommentTabsComponent],
  template: `
    @if (mode() === 'tabs') {
      <app-contact-comment-tabs
        [activeContact]="activeContact()"
        [tabs]="completeTabs()"
        [hasError]="hasError()"
        (save)="save.emit($event)"
        (delete)="delete.emit()"
      />
    } @else if (comment(); as tab) {
      <app-contact-comment-default
        [activeContact]="activeContact()"
        [tab]="tab"
        [edit]="hasError()"
        (save)="save.emit($event)"
        (delete)="delete.emit()"
      />
    }
  `,
})
export class ContactCommentComponent {
  /** The id of the client. */
  readonly activeContact = input.required<string>();
  readonly mode = input<'default' | 'tabs'>('default');
  readonly tabs = input.required<readonly ContactCommentSource[]>();
  /** Whether the last change of the comment has failed, so that its text is offered again. */
  readonly hasError = input(false);
  readonly save = output<string>();
  readonly delete = output();

  protected readonly completeTabs = computed(() => this.tabs().map(toContactCommentTab));
  protected readonly comment = computed(() =>
    this.completeTabs().find(({ id }) => id === 'comment'),
  );
}
