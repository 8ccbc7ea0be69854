import { Component, computed, inject, input, linkedSignal, output, untracked } from '@angular/core';
import { UnsavedTexts } from '@data/interactions/unsaved-texts';
import { ContactCommentDefaultComponent } from './contact-comment-default.component';
import { ContactCommentTabsComponent } from './contact-comment-tabs.component';
import { type ContactCommentSource, toContactCommentTab } from './contact-comment.model';

/** Shows the comment about a client. In "tabs" mode, another tab shows the campaign notes. */
@Component({
  selector: 'app-contact-comment',
  imports: [ContactCommentDefaultComponent, ContactCommentTabsComponent],
  template: `
    @if (mode() === 'tabs') {
      <app-contact-comment-tabs
        [activeContact]="activeContact()"
        [tabs]="completeTabs()"
        [(selected)]="selectedTab"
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
  private readonly unsavedTexts = inject(UnsavedTexts);

  readonly activeContact = input.required<string>();
  readonly mode = input<'default' | 'tabs'>('default');
  readonly tabs = input.required<readonly ContactCommentSource[]>();
  /** Whether saving the comment has failed. If so, the editor reopens with the unsaved comment. */
  readonly hasError = input(false);
  readonly save = output<string>();
  readonly delete = output();

  protected readonly completeTabs = computed(() => this.tabs().map(toContactCommentTab));
  /** Opening a client selects the first tab, or the comment tab if it has unsaved text. */
  protected readonly selectedTab = linkedSignal({
    source: this.activeContact,
    computation: (id) =>
      this.unsavedTexts.get(id) === null
        ? 0
        : untracked(this.tabs).findIndex((tab) => tab.id === 'comment'),
  });
  protected readonly comment = computed(() =>
    this.completeTabs().find(({ id }) => id === 'comment'),
  );
}
