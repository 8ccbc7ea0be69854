import { Component, viewChild } from '@angular/core';
import { WebphoneComponent } from '@webphone/panel/webphone.component';
import { defer } from 'rxjs';
import { StatusesEditorComponent } from './editor/statuses-editor.component';

/** Managers edit the catalog of statuses here, with the softphone at hand. */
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
  private readonly editor = viewChild.required(StatusesEditorComponent);

  /** For the guard that asks before the user leaves. */
  readonly hasChanges$ = defer(() => this.editor().hasChanges$);
}
