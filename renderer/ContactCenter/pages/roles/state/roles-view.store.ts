import { Service } from '@angular/core';
import { BaseStore } from '@core/store/base-store';

export type RoleUiAction = 'view' | 'edit' | 'new';

/** Which role is shown is known by the store of the roles: it is the active one. */
export type RolesViewState = {
  uiAction: RoleUiAction;
  /** The role that a new one is copied from. */
  copyFrom: string | null;
};

/** A wish of the viewer or the editor, which the page around them carries out. */
export type RoleViewAction = { action: RoleUiAction; target?: string | null };

@Service({ autoProvided: false })
export class RolesViewStore extends BaseStore<RolesViewState> {
  constructor() {
    super({ uiAction: 'view', copyFrom: null }, { name: 'roles-view' });
  }
}
