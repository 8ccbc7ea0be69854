/*
 * Hosts the role editor and drives it from the route. Each change of the route data or parameters
 * passes the action and role id to the view state service, then updates the address that the
 * template uses as the key of a one-item loop.
 */
import { Component, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { RoutePaths } from '@core/routing/route-paths.model';
import { combineLatest } from 'rxjs';
import { RolesViewStateService } from '../state/roles-view-state.service';
import type { RoleViewAction } from '../state/roles-view.store';
import { RoleEditorComponent } from './role-editor.component';

/**
 * Creates a new editor when the URL changes. Otherwise, the router would reuse the editor, and one
 * role's changes could end up in another role.
 */
@Component({
  selector: 'app-edit-role-page',
  imports: [RoleEditorComponent],
  template: `
    @for (address of [address()]; track address) {
      <app-role-editor (actionSelected)="leave($event)" />
    }
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class EditRolePageComponent {
  private readonly router = inject(Router);
  protected readonly address = signal('');

  constructor() {
    const { data, paramMap, queryParamMap } = inject(ActivatedRoute);
    const rolesViewStateService = inject(RolesViewStateService);
    combineLatest([data, paramMap, queryParamMap])
      .pipe(takeUntilDestroyed())
      .subscribe(([{ action }, params, query]) => {
        const isNew = action === 'new';
        // A new role may start from an existing one, named in the query; without "from", the id is
        // null.
        const id = isNew ? query.get('from') : params.get('id');
        rolesViewStateService.setUiAction(isNew ? 'new' : 'edit', id);
        // The action is part of the key, so a new role based on role 12 ("new 12") never shares an
        // editor with the page for editing role 12.
        this.address.set(`${action} ${id}`);
      });
  }

  protected leave({ action, target }: RoleViewAction): void {
    // Other actions don't leave the page. Without a target, the navigation goes to the roles root.
    if (action !== 'view') return;
    void this.router.navigate(['/', RoutePaths.roles, ...(target ? [target] : [])]);
  }
}
