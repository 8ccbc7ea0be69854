import { inject } from '@angular/core';
import { type CanActivateFn, type CanDeactivateFn, Router } from '@angular/router';
import { AccessControlService } from '@core/access-control/access-control.service';
import { mayDiscardChanges } from '@ui-kit/modal/discard-changes';
import { filter, switchMap, take } from 'rxjs';
import { RoleEditorContext } from './state/role-editor-context';

export const canManageRolesGuard: CanActivateFn = () =>
  inject(AccessControlService).isAllowed('full', 'roles') || inject(Router).createUrlTree(['/']);

/** Waits for the answer to a save: only then it is known whether there are changes to lose. */
export const discardRoleChangesGuard: CanDeactivateFn<unknown> = () => {
  const { formDirty$, saving$ } = inject(RoleEditorContext);
  const mayLeave$ = mayDiscardChanges(formDirty$);
  return saving$.pipe(
    filter((isSaving) => !isSaving),
    take(1),
    switchMap(() => mayLeave$),
  );
};
