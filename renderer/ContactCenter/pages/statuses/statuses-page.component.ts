/*
 * Shows the status editor and the webphone on one page, and exposes the editor's stream of unsaved
 * changes as the page's own.
 */
import { Component, viewChild } from '@angular/core';
import { WebphoneComponent } from '@webphone/panel/webphone.component';
import { defer } from 'rxjs';
import { StatusesEditorComponent } from './editor/statuses-editor.component';

@Component({
  selector: 'app-statuses-page',
  imports: [StatusesEditorComponent, WebphoneComponent],
  template: `
    <app-statuses-editor />
    <app-webphone />
  `,
  styleUrl: './statuses-page.component.scss',
})
export class StatusesPageComponent {
  /**
   * Can't be read before the view exists, so `hasChanges$` reads it only on subscription.
   */
  private readonly editor = viewChild.required(StatusesEditorComponent);

  /**
   * `discardStatusesChangesGuard` reads this to ask for confirmation before unsaved changes are
   * lost.
   */
  readonly hasChanges$ = defer(() => this.editor().hasChanges$);
}
