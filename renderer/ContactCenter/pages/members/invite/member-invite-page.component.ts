/*
 * Prepares the form for inviting a member and sends the result as a new user. On init,
 * `prepareForm` loads the member to copy, if the URL names one, checks that copying is allowed,
 * and then gathers the defaults: time zone, extension, role and the inviter's own numbers. It
 * fills the form once, after all of these are known. The base class supplies the form, and the
 * overrides here define how the member is sent, which success text is used and where the user goes
 * afterwards.
 */
import { Component, computed, inject, type OnInit } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ReactiveFormsModule } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { membersRouteNames, membersRouting } from '@core/routing/members-routing';
import { whenLoaded } from '@core/store/when-loaded';
import { RoleRightsService } from '@data/access/role-rights.service';
import { UserAccessControlService } from '@data/access/user-access-control.service';
import { toAccessSettingsUpdate } from '@data/business-numbers/access-editor/number-access.model';
import type { BusinessNumber } from '@data/business-numbers/business-number.model';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import { RolesQuery } from '@data/roles/roles.query';
import type { UserDetailsOperation } from '@data/user-details/user-details-api.service';
import type { NumbersAssignment, UserDetails } from '@data/user-details/user-details.model';
import { UserDetailsService } from '@data/user-details/user-details.service';
import { type User, UserRole } from '@data/users/user.model';
import { WebphoneComponent } from '@webphone/panel/webphone.component';
import { firstValueFrom } from 'rxjs';
import { type MemberFormValue, toNewMember } from '../editor/member-changes.model';
import { MemberFormHeaderComponent } from '../editor/member-form-header.component';
import { MemberFormPageBase } from '../editor/member-form-page.base';
import { PermissionsEditorFormComponent } from '../editor/permissions-editor-form.component';
import {
  RolesLoadingComponent,
  SelectRoleFormComponent,
} from '../editor/select-role-form.component';
import { EditorContextQuery } from '../profile-form/editor-context.query';
import type { ProfileFormValue } from '../profile-form/member-profile-mapper.model';
import { ProfileEditorFormComponent } from '../profile-form/profile-editor-form.component';
import { createInvitedAccess } from './invited-access.model';

/**
 * Typing this without `timezone` makes the compiler insist that `prepareForm` supplies one.
 * Personal data stays empty even when a member is copied.
 */
const emptyProfile: Omit<ProfileFormValue, 'timezone'> = {
  avatar: null,
  firstName: '',
  lastName: '',
  login: '',
  email: '',
  phones: [],
};

/**
 * The page for inviting a new member. The form can start with the settings of an existing member.
 */
@Component({
  selector: 'app-member-invite-page',
  imports: [
    MemberFormHeaderComponent,
    PermissionsEditorFormComponent,
    ProfileEditorFormComponent,
    ReactiveFormsModule,
    RolesLoadingComponent,
    SelectRoleFormComponent,
    WebphoneComponent,
  ],
  templateUrl: './member-invite-page.component.html',
  styleUrls: ['../editor/member-form-page.scss', './member-invite-page.component.scss'],
})
export class MemberInvitePageComponent extends MemberFormPageBase implements OnInit {
  private readonly businessNumbersQuery = inject(BusinessNumbersQuery);
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly editorContextQuery = inject(EditorContextQuery);
  private readonly membersRouting = inject(membersRouting);
  private readonly roleRightsService = inject(RoleRightsService);
  private readonly rolesQuery = inject(RolesQuery);
  private readonly route = inject(ActivatedRoute);
  private readonly userAccessControlService = inject(UserAccessControlService);
  private readonly userDetailsService = inject(UserDetailsService);

  protected readonly cancelLink = ['/', membersRouteNames.root];
  /**
   * `valueChanges` emits only on changes, so the role counts as null until the form is filled or
   * the user picks one. The base class creates `form` before this initializer runs.
   */
  private readonly role = toSignal(this.form.controls.role.valueChanges, { initialValue: null });
  protected readonly isDefaultAdmin = computed(() => this.role() === UserRole.TenantAdmin);

  ngOnInit(): void {
    void this.prepareForm();
  }

  /**
   * Ignores the second form value, because a new member is sent whole and not as a set of changes.
   */
  protected override sendMember(
    editedForm: MemberFormValue,
    _: MemberFormValue,
    picture: string | null,
  ): Promise<UserDetailsOperation> {
    // Takes the access settings out of the member so that they can be replaced with null for the
    // default admin role, whatever numbers the form holds.
    const { access_settings: access, ...member } = toNewMember(editedForm);
    return this.userDetailsService.createUser({
      ...member,
      avatar_base64: picture,
      access_settings: this.isDefaultAdmin() ? null : access,
    });
  }

  protected override getSuccessText(name: string): string {
    return `User ${name} was created!`;
  }

  /**
   * Opens the new member in the list. Without a profile the guid becomes an empty string, so no
   * member is addressed.
   */
  protected override leavePage(profile: User | undefined): Promise<unknown> {
    return this.router.navigate([...this.membersRouting.view, profile?.userGuid ?? '']);
  }

  /**
   * The order matters: the copied member must be loaded before `mayCopy` can judge it, and the
   * roles are refreshed before a default role is chosen from them.
   */
  private async prepareForm(): Promise<void> {
    const [member] = await Promise.all([this.loadMemberToCopy(), this.rolesQuery.refresh()]);
    // A member who may not be copied is treated like no member at all, so the invitation continues
    // with the defaults.
    const copiedMember = member && (await this.mayCopy(member)) ? member : null;
    const eligibleRole$ = this.rolesQuery.selectEligibleForInvite(
      (role) => this.roleRightsService.getRights(role).mayInvite,
    );
    // These four don't depend on each other, so they run in parallel. `firstValueFrom` takes one
    // value from each stream, so later changes don't overwrite what the user has typed.
    const [ownTimezone, extension, eligibleRole, ownAccess] = await Promise.all([
      firstValueFrom(this.configStateQuery.selectUserTimezone()),
      this.editorContextQuery.getFreeExtension(),
      firstValueFrom(this.rolesQuery.withInitLoading(eligibleRole$)),
      this.findOwnAccess(),
    ]);
    // The empty object lets the destructuring work without a copied member. Both parts are then
    // undefined, and the fallbacks below apply.
    const { profile: copiedProfile, access_settings: copiedSettings } = copiedMember ?? {};
    const copiedAccess = copiedSettings ? toAccessSettingsUpdate(copiedSettings) : null;
    // Only the time zone, role and numbers come from the copied member. The role falls back to the
    // first eligible one, if there is any, and then to null. For numbers, an inviter with calls
    // ['1', '2'] who copies a member with calls ['2', '3'] starts with calls ['2'].
    this.fillForm({
      profile: {
        ...emptyProfile,
        extension,
        timezone: copiedProfile?.timezone_id ?? ownTimezone,
      },
      address: null,
      access_settings: createInvitedAccess(ownAccess, copiedAccess),
      role: copiedProfile?.role ?? eligibleRole?.id ?? null,
    });
  }

  /** Always reloads the member, because the cached role and numbers may be outdated. */
  private async loadMemberToCopy(): Promise<UserDetails | null> {
    // Reads the URL once, so a later change of the query parameter doesn't refill the form.
    const guid = this.route.snapshot.queryParamMap.get(this.membersRouting.from_query);
    if (!guid) return null;
    // If loading fails, `UserDetailsService` shows the error and the form starts empty.
    return this.userDetailsService.loadDetails(guid).catch(() => null);
  }

  /** Shows an error if the user may not duplicate this member. */
  private async mayCopy({ profile }: UserDetails): Promise<boolean> {
    // Details without a profile are refused silently, since there is no role to check.
    if (!profile) return false;
    const mayInvite = await this.userAccessControlService.mayInviteRole(profile.role);
    // Legacy members can't be duplicated, even if the user may invite their role.
    if (mayInvite && !profile.is_legacy) return true;
    this.toastNotifications.openDefaultAccessError();
    return false;
  }

  /**
   * Expresses the inviter's access in the form that `createInvitedAccess` compares with the copied
   * member's.
   */
  private async findOwnAccess(): Promise<NumbersAssignment> {
    if (this.userAccessControlService.hasAllNumbersAssigned()) {
      // The lists can stay empty, because `all` takes precedence over them when access is
      // combined.
      return { all: true, calls: [], messages: [] };
    }
    // Waits until the numbers are loaded. An empty list taken too early would look like an inviter
    // without any numbers.
    const numbers = await firstValueFrom(
      whenLoaded(this.businessNumbersQuery, this.businessNumbersQuery.selectAll()),
    );
    const listNumbers = (isPermitted: (number: BusinessNumber) => boolean) =>
      numbers.filter(isPermitted).map(({ number }) => number);
    // Calls and messages are checked separately, so a number may appear in one list, in both or in
    // neither.
    return {
      all: false,
      calls: listNumbers((number) =>
        this.userAccessControlService.hasCallingAccessToNumber(number),
      ),
      messages: listNumbers((number) =>
        this.userAccessControlService.hasMessagesAccessToNumber(number),
      ),
    };
  }
}
