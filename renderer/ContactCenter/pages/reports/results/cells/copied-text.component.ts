/*
 * Shows text as a button that copies it, and reports the outcome in a toast. The parent is told
 * through `copied` only if the copy succeeded.
 */
import { Clipboard } from '@angular/cdk/clipboard';
import { Component, inject, input, output } from '@angular/core';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { IconCopyComponent } from '@ui-kit/icons/icons.component';
import { SearchHighlightDirective } from '@ui-kit/search/search-highlight.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';

/** Text that is copied to the clipboard on click. */
@Component({
  selector: 'app-copied-text',
  imports: [IconCopyComponent, SearchHighlightDirective, TooltipDirective],
  template: `
    <button type="button" appTooltip="Copy to clipboard" (click)="copy()">
      <span class="line" appSearchHighlightSubstr [appSearchHighlight]="search()">{{
        text()
      }}</span>
      <app-icon-copy class="icon--24px" />
    </button>
  `,
  styleUrl: './copied-text.component.scss',
})
export class CopiedTextComponent {
  readonly text = input.required<string>();
  /**
   * Affects only the highlighting. The full text is copied, whatever part of it matches.
   */
  readonly search = input('');
  readonly copied = output();

  private readonly clipboard = inject(Clipboard);
  private readonly toast = inject(ToastNotificationsService);

  protected copy(): void {
    // The CDK's `copy` works synchronously and reports failure by returning false, so the result
    // has to be checked here. After a failure the user sees the default error and `copied` isn't
    // emitted.
    if (this.clipboard.copy(this.text())) {
      this.toast.openSuccess('Copied to clipboard');
      this.copied.emit();
    } else this.toast.openDefaultError();
  }
}
