/*
 * Shows the page title and, once the users are loaded, the buttons for inviting members. The two
 * buttons have separate conditions, so a user may see both, one or neither. The single invitation
 * is a link to the invite page, while the bulk invitation opens a modal through
 * `BulkInviteController`.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { membersRouting } from '@core/routing/members-routing';
import { RoleRightsService } from '@data/access/role-rights.service';
import { UserAccessControlService } from '@data/access/user-access-control.service';
import { UserRole } from '@data/users/user.model';
import { UsersQuery } from '@data/users/users.query';
import { BulkInviteController } from '../bulk-invite/bulk-invite.controller';

@Component({
  selector: 'app-members-list-header',
  imports: [RouterLink],
  template: `
    <h1>Members</h1>
    @if (!isLoading()) {
      @if (mayInviteBulk()) {
        <button
          type="button"
          class="secondary"
          id-test="bulk-invite-button"
          (click)="bulkInviteController.showModal()"
        >
          Bulk invite team members
        </button>
      }
      @if (mayInvite()) {
        <a class="primary accent" id-test="invite-link" [routerLink]="inviteLink"
          >Invite team member</a
        >
      }
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: var(--space-s);
      min-height: 36px;
    }
    h1 {
      flex: 1;
    }
  `,
})
export class MembersListHeaderComponent {
  protected readonly bulkInviteController = inject(BulkInviteController);
  private readonly roleRightsService = inject(RoleRightsService);
  private readonly userAccessControlService = inject(UserAccessControlService);
  /**
   * Undefined until the settings arrive, which keeps the bulk button hidden.
   */
  private readonly settings = toSignal(inject(ConfigStateQuery).selectInstanceSettings());

  protected readonly inviteLink = inject(membersRouting).invite;
  /**
   * Hides both buttons while the users are loading, so they appear together with the final answer.
   */
  protected readonly isLoading = inject(UsersQuery).selectSignal(
    (users) => users.getValue().loading,
  );
  protected readonly mayInvite = computed(() => this.userAccessControlService.mayInviteUsers());
  /**
   * Needs the shared-password mode as well as the right to invite agents. The right is checked for
   * `UserRole.TenantAgent` specifically, so being allowed to invite some other role isn't enough.
   */
  protected readonly mayInviteBulk = computed(
    () =>
      this.settings()?.bulkInviteAgentsMode === 'SharedPassword' &&
      this.roleRightsService.getRights(UserRole.TenantAgent).mayInvite,
  );
}
