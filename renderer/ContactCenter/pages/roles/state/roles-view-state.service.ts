import { inject, Service } from '@angular/core';
import { RolesService } from '@data/roles/roles.service';
import { UserRole } from '@data/users/user.model';
import { type RoleUiAction, RolesViewStore } from './roles-view.store';

@Service({ autoProvided: false })
export class RolesViewStateService {
  private readonly rolesService = inject(RolesService);
  private readonly rolesViewStore = inject(RolesViewStore);

  /** `id` is the role to view or edit. For the action "new", `id` is the role to copy, if any. */
  setUiAction(uiAction: RoleUiAction, id: string | null = null): void {
    const isNew = uiAction === 'new';
    this.rolesService.setActive(isNew ? null : (id ?? UserRole.TenantAdmin));
    this.rolesViewStore.update({ uiAction, copyFrom: isNew ? id : null });
  }
}
