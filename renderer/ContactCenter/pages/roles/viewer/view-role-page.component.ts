/*
 * Connects the role viewer to the router in both directions. The route's `id` goes into the shared
 * view state instead of an input of the viewer, and the actions that the viewer emits come back as
 * navigations.
 */
import { Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { RoutePaths } from '@core/routing/route-paths.model';
import { RolesViewStateService } from '../state/roles-view-state.service';
import type { RoleViewAction } from '../state/roles-view.store';
import { RoleViewerComponent } from './role-viewer.component';

@Component({
  selector: 'app-view-role-page',
  imports: [RoleViewerComponent],
  template: `<app-role-viewer (actionSelected)="open($event)" />`,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class ViewRolePageComponent {
  private readonly router = inject(Router);

  constructor() {
    const rolesViewStateService = inject(RolesViewStateService);
    // `paramMap` emits again if the router reuses this component for another id, so the state
    // follows the URL. `takeUntilDestroyed()` without an argument needs an injection context,
    // which the constructor provides.
    inject(ActivatedRoute)
      .paramMap.pipe(takeUntilDestroyed())
      .subscribe((params) => rolesViewStateService.setUiAction('view', params.get('id')));
  }

  /**
   * Ignores combinations that match no condition, such as 'edit' without a target. A 'new' with
   * target 7 opens the creation page with `from=7` in the query.
   */
  protected open({ action, target }: RoleViewAction): void {
    const roles = ['/', RoutePaths.roles];
    if (action === 'view' && !target) void this.router.navigate(roles);
    if (action === 'edit' && target) void this.router.navigate([...roles, target, 'edit']);
    if (action === 'new' && target) {
      void this.router.navigate([...roles, 'new'], { queryParams: { from: target } });
    }
  }
}
