import { computed, inject, type Signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { RolesQuery } from '@data/roles/roles.query';
import { of, switchMap } from 'rxjs';
import { UsersListController } from './users-list.controller';

/**
 * Returns a signal that is true if the signed-in user may add at least one person to the role, and
 * undefined until the data has been loaded.
 */
export function injectMayAddMembers(
  roleId: Signal<string | null | undefined>,
): Signal<boolean | undefined> {
  const usersListController = inject(UsersListController);
  const role = inject(RolesQuery).selectSignal((roles) => roles.getEntity(roleId() ?? ''));
  const mayAssignRole = computed(() => role()?.isCovered);
  const candidates = toSignal(
    toObservable(roleId).pipe(
      switchMap((id) => (id ? usersListController.selectMapForRoleChange(id) : of(undefined))),
    ),
  );
  return computed(() => {
    const mayMoveByGuid = candidates();
    const isLoading = mayAssignRole() === undefined || !mayMoveByGuid;
    if (isLoading) return undefined;
    const hasMovableUser = [...mayMoveByGuid.values()].includes(true);
    return mayAssignRole() && hasMovableUser;
  });
}
