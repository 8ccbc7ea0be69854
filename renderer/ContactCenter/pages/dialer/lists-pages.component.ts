import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { PowerDialerRouteTokens } from '@core/routing/power-dialer-route-tokens';

/** Placeholder for a page that doesn't exist yet. */
@Component({ selector: 'app-lists-page', template: `Lists page works` })
export class ListsPageComponent {}

/** Placeholder for a page that doesn't exist yet. */
@Component({
  selector: 'app-list-editor-page',
  template: `
    List editor page works
    @if (params()?.get(idParameter); as id) {
      <div>list-id={{ id }}</div>
    } @else {
      list-id not set
    }
  `,
})
export class ListEditorPageComponent {
  protected readonly idParameter = PowerDialerRouteTokens.id;
  protected readonly params = toSignal(inject(ActivatedRoute).paramMap);
}
