import { Service } from '@angular/core';
import { BaseStore } from '@core/store/base-store';

export type RoleUiAction = 'view' | 'edit' | 'new';

/** What the user is doing on the roles page. `RolesStore` contains the id of the open role. */
export type RolesViewState = {
  uiAction: RoleUiAction;
  /** The id of the role that the new role is copied from. Null if the user isn't copying a role. */
  copyFrom: string | null;
};

/** What the user wants to open, such as the editor for a new role. */
export type RoleViewAction = { action: RoleUiAction; target?: string | null };

@Service({ autoProvided: false })
export class RolesViewStore extends BaseStore<RolesViewState> {
  constructor() {
    super({ uiAction: 'view', copyFrom: null }, { name: 'roles-view' });
  }
}
