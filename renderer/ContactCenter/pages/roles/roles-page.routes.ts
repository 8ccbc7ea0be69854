/*
 * Maps the URLs below the roles page to the viewer and the editor. The parent route provides the
 * state classes, so the page, its children and the route guards share one instance of each. An
 * empty or unknown path ends at the tenant administrator's role.
 */
import type { Route, Routes } from '@angular/router';
import { UserRole } from '@data/users/user.model';
import { EditRolePageComponent } from './editor/edit-role-page.component';
import { UsersListController } from './members/users-list.controller';
import { canManageRolesGuard, discardRoleChangesGuard } from './roles.guards';
import { RolesPageComponent } from './roles-page.component';
import { RoleEditorContext } from './state/role-editor-context';
import { RolesViewStateQuery } from './state/roles-view-state.query';
import { RolesViewStateService } from './state/roles-view-state.service';
import { RolesViewStore } from './state/roles-view.store';
import { ViewRolePageComponent } from './viewer/view-role-page.component';

const editor: Route = {
  component: EditRolePageComponent,
  canActivate: [canManageRolesGuard],
  canDeactivate: [discardRoleChangesGuard],
  // Runs the guards even if only the query parameters change, because one of them is the id of the
  // role to copy.
  runGuardsAndResolvers: 'paramsOrQueryParamsChange',
};

/**
 * The router takes the first match, so "new" must come before ":id". Otherwise "new" would be
 * opened in the viewer as the id of a role.
 */
export const rolesPageRoutes: Routes = [
  {
    path: '',
    component: RolesPageComponent,
    providers: [
      RoleEditorContext,
      RolesViewStateQuery,
      RolesViewStateService,
      RolesViewStore,
      UsersListController,
    ],
    children: [
      { path: '', pathMatch: 'full', redirectTo: UserRole.TenantAdmin },
      { ...editor, path: 'new', data: { action: 'new' } },
      { ...editor, path: ':id/edit', data: { action: 'edit' } },
      { path: ':id', component: ViewRolePageComponent },
    ],
  },
  { path: '**', redirectTo: '' },
];
