import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { membersRouteNames } from '@core/routing/members-routing';
import { map } from 'rxjs';
import { MemberEditorComponent } from './member-editor.component';

/**
 * Creates a new editor when the guid in the URL changes. Otherwise, the router would reuse the
 * previous member's editor.
 */
@Component({
  selector: 'app-member-editor-page',
  imports: [MemberEditorComponent],
  template: `
    @for (guid of [userGuid()]; track guid) {
      <app-member-editor [userGuid]="guid" />
    }
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class MemberEditorPageComponent {
  protected readonly userGuid = toSignal(
    inject(ActivatedRoute).paramMap.pipe(map((params) => params.get(membersRouteNames.id) ?? '')),
    { requireSync: true },
  );
}
