/*
 * Turns the signed-in user's scopes into yes-or-no answers about other users, their roles and
 * business numbers. A question about one role has two gates: a scope check in `isAllowed`, and a
 * check that the role's record is marked `isCovered`. `getRights` joins the two, and methods such
 * as `mayDeleteUser` pick one field from its result. Methods whose names end in `ByScopes` answer
 * at once from scopes alone and leave the second gate to the caller. The class stores no answers,
 * so each call reads the current scopes again.
 */
import { inject, Service } from '@angular/core';
import { AccessControlService } from '@core/access-control/access-control.service';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { trimLeadingPlus } from '@core/utils/phone-utils.model';
import { firstValueFrom, map, type Observable, of } from 'rxjs';
import type { BusinessNumber } from '../business-numbers/business-number.model';
import { BusinessNumbersQuery } from '../business-numbers/business-numbers.query';
import { roleScopes, toRoleScope } from '../roles/role-scope.model';
import type { Role } from '../roles/role.model';
import { RolesQuery } from '../roles/roles.query';
import type { UserActions } from '../users/user-actions.model';
import { type User, UserRole } from '../users/user.model';
import { isResellerRole } from '../users/user-rules.model';
import { listUserActions, noRights, type RoleRights } from './role-rights.model';

type RoleOrId = Role | string;
/**
 * Lets callers pass either a loaded role or just its id; the checks below work with the id alone.
 */
const toId = (role: RoleOrId): string => (typeof role === 'string' ? role : role.id);

/** Decides what the signed-in user may do with other users. */
@Service()
export class UserAccessControlService {
  private readonly accessControlService = inject(AccessControlService);
  private readonly businessNumbersQuery = inject(BusinessNumbersQuery);
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly rolesQuery = inject(RolesQuery);

  mayViewUsers(): boolean {
    return this.accessControlService.isAllowed('view', 'user');
  }

  /**
   * True as soon as one role scope grants `create`. It doesn't look at `isCovered`, so a true here
   * doesn't mean that a particular role can be invited; `mayInviteRole` decides that.
   */
  mayInviteUsers(): boolean {
    return this.isAllowedForAnyRole('create');
  }

  mayEditUsers(): boolean {
    return this.isAllowedForAnyRole('edit', ':profile');
  }

  mayDeleteUsers(): boolean {
    return this.isAllowedForAnyRole('delete');
  }

  hasAnyAccessForUsers(): boolean {
    return this.mayEditUsers() || this.mayInviteUsers() || this.mayDeleteUsers();
  }

  hasAccessForMassOperations(): boolean {
    return this.mayEditUsers() || this.mayDeleteUsers();
  }

  /** Checks the right to invite agents, because users who are invited in bulk become agents. */
  async mayInviteBulkUsers(): Promise<boolean> {
    return this.mayInviteRole(UserRole.TenantAgent);
  }

  mayChangeUserRoleByScopes(role: string): boolean {
    return this.isAllowed('edit', role, ':profile:role');
  }

  async mayChangeUserRole(role: string): Promise<boolean> {
    return (await this.getRights(role)).mayChangeRole;
  }

  mayEditUserProfileByScopes(role: string): boolean {
    return this.mayChangeUserRoleByScopes(role);
  }

  async mayEditUserProfile(role: RoleOrId): Promise<boolean> {
    return (await this.getRights(role)).mayEditProfile;
  }

  async mayEditUserFully(role: string): Promise<boolean> {
    return (await this.getRights(role)).mayEditFully;
  }

  async mayInviteRole(role: string): Promise<boolean> {
    return (await this.getRights(role)).mayInvite;
  }

  /**
   * Supervising isn't part of `RoleRights`, so both gates are applied here. The scope is checked
   * first, and the role record is read only if the scope allows it.
   */
  async maySupervise(role: RoleOrId): Promise<boolean> {
    return this.isAllowed('supervise', toId(role)) && this.hasAllRightsOfRole(role);
  }

  async mayViewUserDetails(role: string): Promise<boolean> {
    return (await this.getRights(role)).mayViewDetails;
  }

  async mayDeleteUser(role: string): Promise<boolean> {
    return (await this.getRights(role)).mayDelete;
  }

  /**
   * Both scopes are required: with `:telecom` but without `:journalAccess:messages` the answer is
   * false.
   */
  mayEditAccessSettingsByScopes(role: string): boolean {
    return (
      this.isAllowed('edit', role, ':journalAccess:messages') &&
      this.isAllowed('edit', role, ':telecom')
    );
  }

  async mayEditAccessSettings(role: string): Promise<boolean> {
    return this.mayEditAccessSettingsByScopes(role) && this.hasAllRightsOfRole(role);
  }

  hasAllNumbersAssigned(): boolean {
    return (
      this.accessControlService.isAllowed('full', 'journal:messages') &&
      this.accessControlService.isAllowed('full', 'telecom')
    );
  }

  /**
   * A full scope for either calls or messages settles the answer: the observable emits true once
   * and completes. Otherwise it emits a new answer with each list of numbers, and false for an
   * empty list. The scopes are read when the method is called, not on subscription.
   */
  hasAnyNumberAssigned(): Observable<boolean> {
    const isAllowed = (scope: string) => this.accessControlService.isAllowed('full', scope);
    if (isAllowed('telecom') || isAllowed('journal:messages')) return of(true);
    return this.businessNumbersQuery.withLoading
      .selectBusinessNumbers()
      .pipe(map((numbers) => numbers.some((number) => this.hasAnyAccessToNumber(number))));
  }

  hasCallingAccessToNumber({ mayCall }: BusinessNumber): boolean {
    return mayCall;
  }

  /**
   * Needs both the number's own `mayText` flag and a scope for that number. The scope text has its
   * own plus sign after `bn`, which is why the number goes through `trimLeadingPlus` first.
   */
  hasMessagesAccessToNumber({ mayText, number }: BusinessNumber): boolean {
    const scope = `journal:messages:bn+${trimLeadingPlus(number)}`;
    return mayText && this.accessControlService.isAllowed('full', scope);
  }

  hasAnyAccessToNumber(number: BusinessNumber): boolean {
    return this.hasCallingAccessToNumber(number) || this.hasMessagesAccessToNumber(number);
  }

  /**
   * Returns what the signed-in user's scopes allow. Callers must also check that the signed-in user
   * has all rights of the role.
   */
  getRightsByScopes(role: string): RoleRights {
    const mayInvite = this.isAllowed('create', role);
    const mayEditProfile = this.isAllowed('edit', role, ':profile');
    // Either inviting or editing profiles is enough to view details. `mayEditFully` asks for
    // `edit` on the role's whole scope, while `mayEditProfile` asks for the `:profile` path below
    // it, so the two can differ.
    return {
      mayViewDetails: mayInvite || mayEditProfile,
      mayInvite,
      mayEditProfile,
      mayEditFully: this.isAllowed('edit', role),
      mayChangeRole: this.mayChangeUserRoleByScopes(role),
      mayDelete: this.isAllowed('delete', role),
    };
  }

  /** Returns the actions in a user's menu, in menu order. */
  async getActionsMapForUser(user: User): Promise<UserActions> {
    // Both reads start together, and the menu waits for the slower one. If either of them fails,
    // the returned promise rejects and no menu is built.
    const [isUserInManageMode, rights] = await Promise.all([
      this.isUserInManageMode(user.id),
      this.getRights(user.role),
    ]);
    return listUserActions(user, {
      ...rights,
      mayEditSelf: this.mayEditSelf(),
      isUserInManageMode,
    });
  }

  /**
   * Doesn't depend on the user's role. `listUserActions` uses it only for the signed-in user's own
   * row, where the role rights for editing and deleting are ignored.
   */
  mayEditSelf(): boolean {
    return this.accessControlService.isAllowed('full', 'profile');
  }

  /** Nobody in the tenant has rights over users with a reseller role. */
  private isAllowed(action: string, role: string, path = ''): boolean {
    // Must stay ahead of the scope check, so that a reseller role is refused whatever scopes the
    // signed-in user has.
    if (isResellerRole(role)) return false;
    return this.accessControlService.isAllowed(action, `user:${toRoleScope(role)}${path}`);
  }

  /**
   * Goes through `roleScopes` directly instead of `isAllowed`, and stops at the first scope that
   * grants the action.
   */
  private isAllowedForAnyRole(action: string, path = ''): boolean {
    return roleScopes.some((scope) =>
      this.accessControlService.isAllowed(action, `user:${scope}${path}`),
    );
  }

  /**
   * A role that isn't covered gets the shared `noRights` object, so callers must copy the result
   * rather than change it.
   */
  private async getRights(role: RoleOrId): Promise<RoleRights> {
    return (await this.hasAllRightsOfRole(role)) ? this.getRightsByScopes(toId(role)) : noRights;
  }

  private async hasAllRightsOfRole(role: RoleOrId): Promise<boolean> {
    // Takes the first value that the query emits and doesn't follow later changes. A missing
    // record counts as not covered, so the rights are refused.
    const record = await firstValueFrom(this.rolesQuery.selectById(toId(role)));
    return !!record?.isCovered;
  }

  /** Whether this user is the manager who is working on the tenant's behalf (manage mode). */
  private async isUserInManageMode(userId: number): Promise<boolean> {
    const manager = await firstValueFrom(this.configStateQuery.$managerInfo);
    // Compares the ids as text, so that a number and a string with the same digits match. Without
    // a manager, nobody is in manage mode.
    return !!manager && String(manager.managerUserId) === String(userId);
  }
}
