/*
 * Connects the comment tabs with the inline editor and lets the user copy the campaign notes.
 * Choosing a tab may open the editor through isCommentEdited, while save and delete are left to
 * the parent. Copying takes the notes from the tab with the id 'campaign-note', whichever tab is
 * selected.
 */
import { Clipboard } from '@angular/cdk/clipboard';
import { Component, computed, inject, input, model, output, signal } from '@angular/core';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { splitCampaignNotes } from '@data/campaigns/campaign-rules.model';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { TertiaryButtonComponent } from '@ui-kit/buttons/tertiary-button.component';
import { IconCopyComponent } from '@ui-kit/icons/icons.component';
import { ScrollableContainerComponent } from '@ui-kit/scroll/scrollable-container.component';
import { TabListComponent } from '@ui-kit/tabs/tab-list.component';
import { TextLinksComponent } from '@ui-kit/text-links/text-links.component';
import { ContactCommentDefaultComponent } from './contact-comment-default.component';
import type { ContactCommentTab } from './contact-comment.model';

const MAX_COPY_ATTEMPTS = 3;

/** Tabs with the campaign notes and the comment about a client. */
@Component({
  selector: 'app-contact-comment-tabs',
  imports: [
    ContactCommentDefaultComponent,
    IconCopyComponent,
    IconLabelDirective,
    ScrollableContainerComponent,
    TabListComponent,
    TertiaryButtonComponent,
    TextLinksComponent,
  ],
  templateUrl: './contact-comment-tabs.component.html',
  styleUrl: './contact-comment-tabs.component.scss',
})
export class ContactCommentTabsComponent {
  readonly activeContact = input.required<string>();
  readonly tabs = input.required<readonly ContactCommentTab[]>();
  readonly hasError = input(false);
  readonly selected = model(0);
  readonly save = output<string>();
  readonly delete = output();

  private readonly clipboard = inject(Clipboard);
  private readonly toast = inject(ToastNotificationsService);

  /**
   * Follows the tabs input, and falls back to an empty text when there is no campaign note.
   */
  protected readonly notes = computed(() =>
    splitCampaignNotes(this.tabs().find(({ id }) => id === 'campaign-note')?.text ?? ''),
  );
  /**
   * Whether the editor for the comment is open. If the comment is empty, selecting its tab opens
   * the editor.
   */
  protected readonly isCommentEdited = signal(false);

  protected selectTab(index: number): void {
    this.selected.set(index);
    const tab = this.tabs()[index];
    const isEmptyComment = tab?.id === 'comment' && !tab.text?.trim();
    // A locked comment can't be edited, and while one is loading its text may be missing only for
    // the moment, so neither opens the editor.
    if (isEmptyComment && !tab.locked && !tab.loading) this.isCommentEdited.set(true);
  }

  protected copyNotes(): void {
    const isCopied = this.copyToClipboard(this.notes().join('\n'));
    if (isCopied) this.toast.openSuccess('Copied to clipboard');
    else this.toast.openDefaultError();
  }

  private copyToClipboard(text: string): boolean {
    const pendingCopy = this.clipboard.beginCopy(text);
    let isCopied = false;
    // Stops at the first success, so a copy that works on the second attempt makes no third. After
    // three failures the result is false and copyNotes shows an error.
    for (let attempt = 0; attempt < MAX_COPY_ATTEMPTS && !isCopied; attempt++) {
      isCopied = pendingCopy.copy();
    }
    // The pending copy keeps a hidden text area in the document. It must be destroyed after
    // success and failure alike, and only once no further attempt follows.
    pendingCopy.destroy();
    return isCopied;
  }
}
