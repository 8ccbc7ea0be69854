import { Service } from '@angular/core';
import { BaseStore } from '@core/store/base-store';

export type RoleUiAction = 'view' | 'edit' | 'new';

/** Doesn't include the id of the open role, because `RolesStore` already has it as the active role. */
export type RolesViewState = {
  uiAction: RoleUiAction;
  /** The id of the role that is being copied into a new one. */
  copyFrom: string | null;
};

/** What the user wants to open. The role viewer and editor emit it, and the roles page opens it. */
export type RoleViewAction = { action: RoleUiAction; target?: string | null };

@Service({ autoProvided: false })
export class RolesViewStore extends BaseStore<RolesViewState> {
  constructor() {
    super({ uiAction: 'view', copyFrom: null }, { name: 'roles-view' });
  }
}
