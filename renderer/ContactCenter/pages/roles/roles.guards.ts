/*
 * Decides who may enter the role editor and when it may be left.
 */
import { inject } from '@angular/core';
import { type CanActivateFn, type CanDeactivateFn, Router } from '@angular/router';
import { AccessControlService } from '@core/access-control/access-control.service';
import { mayDiscardChanges } from '@ui-kit/modal/discard-changes';
import { RoleEditorContext } from './state/role-editor-context';

/**
 * A user without full rights to roles is redirected to the start page instead of just being
 * stopped.
 */
export const canManageRolesGuard: CanActivateFn = () =>
  inject(AccessControlService).isAllowed('full', 'roles') || inject(Router).createUrlTree(['/']);

export const discardRoleChangesGuard: CanDeactivateFn<unknown> = () =>
  mayDiscardChanges(inject(RoleEditorContext));
