/*
 * Loads one member, checks whether the current user may edit them, and hands the values to the
 * form in `MemberFormPageBase`, which validates and saves them. `loading` stays true until
 * `fillForm` runs, so a failed or refused load never reveals the form. On a save the base class
 * calls `sendMember` and, if that succeeds, `leavePage`. Menu actions share the same `loading`
 * signal. Loads and actions can end after the editor is gone, so `destroyRef` is checked before
 * acting on late results.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { Component, computed, DestroyRef, inject, input, type OnInit, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ReactiveFormsModule } from '@angular/forms';
import { MatDialog } from '@angular/material/dialog';
import { ActivatedRoute } from '@angular/router';
import { membersRouteNames, membersRouting } from '@core/routing/members-routing';
import { RoleRightsService } from '@data/access/role-rights.service';
import { UserAccessControlService } from '@data/access/user-access-control.service';
import { toAccessSettingsUpdate } from '@data/business-numbers/access-editor/number-access.model';
import { UserCardComponent } from '@data/people/user-card.component';
import { LEGACY_FAKE_ROLE_ID } from '@data/roles/role-utils.model';
import { RolesQuery } from '@data/roles/roles.query';
import { EmergencyAddressEditorComponent } from '@data/user-details/address/emergency-address-editor.component';
import { toEmergencyAddressSettings } from '@data/user-details/address/emergency-address.model';
import type { UserDetailsOperation } from '@data/user-details/user-details-api.service';
import type { UserDetails } from '@data/user-details/user-details.model';
import { UserDetailsService } from '@data/user-details/user-details.service';
import type { UserActionEvent } from '@data/users/user-actions.model';
import type { User } from '@data/users/user.model';
import { UsersQuery } from '@data/users/users.query';
import { LoadFailureComponent } from '@ui-kit/empty-results/load-failure.component';
import { WebphoneComponent } from '@webphone/panel/webphone.component';
import {
  type ActionProgressTracker,
  UserActionsController,
} from '../actions/user-actions.controller';
import { fromUserProfile } from '../profile-form/member-profile-mapper.model';
import { ProfileEditorFormComponent } from '../profile-form/profile-editor-form.component';
import { openSettingsDialog } from '../settings/settings-dialog.component';
import { SETTINGS_QUERY_PARAM } from '../settings/settings-query-param';
import { applyMemberChanges, type MemberFormValue } from './member-changes.model';
import { MemberFormHeaderComponent } from './member-form-header.component';
import { MemberFormPageBase } from './member-form-page.base';
import {
  MembersEditorMenuComponent,
  MembersEditorMenuLoadingComponent,
} from './members-editor-menu.component';
import { PermissionsEditorFormComponent } from './permissions-editor-form.component';
import { RolesLoadingComponent, SelectRoleFormComponent } from './select-role-form.component';

/**
 * Edits the profile, the emergency address, the business numbers and the role of another member.
 */
@Component({
  selector: 'app-member-editor',
  imports: [
    LoadFailureComponent,
    EmergencyAddressEditorComponent,
    MemberFormHeaderComponent,
    MembersEditorMenuComponent,
    MembersEditorMenuLoadingComponent,
    PermissionsEditorFormComponent,
    ProfileEditorFormComponent,
    ReactiveFormsModule,
    RolesLoadingComponent,
    SelectRoleFormComponent,
    UserCardComponent,
    WebphoneComponent,
  ],
  templateUrl: './member-editor.component.html',
  styleUrl: './member-form-page.scss',
})
export class MemberEditorComponent extends MemberFormPageBase implements OnInit {
  /**
   * A required input can't be read in the constructor, so loading starts in `ngOnInit`. A new guid
   * doesn't start another load here; the page component creates a new editor instead.
   */
  readonly userGuid = input.required<string>();

  private readonly destroyRef = inject(DestroyRef);
  private readonly dialog = inject(MatDialog);
  private readonly membersRouting = inject(membersRouting);
  private readonly roleRightsService = inject(RoleRightsService);
  private readonly rolesQuery = inject(RolesQuery);
  private readonly route = inject(ActivatedRoute);
  private readonly userAccessControlService = inject(UserAccessControlService);
  private readonly userActionsController = inject(UserActionsController);
  private readonly userDetailsService = inject(UserDetailsService);

  protected readonly cancelLink = ['/', membersRouteNames.root];
  protected readonly hasFailed = signal(false);
  protected readonly user = inject(UsersQuery).selectSignal((users) =>
    users.getEntity(this.userGuid()),
  );
  /**
   * `valueChanges` emits nothing on subscription, so the signal is null until `fillForm` sets the
   * first role.
   */
  private readonly role = toSignal(this.form.controls.role.valueChanges, { initialValue: null });
  protected readonly showPermissions = computed(() => this.role() !== LEGACY_FAKE_ROLE_ID);
  /**
   * Follows the role selected in the form, not the stored one, so it changes as soon as the user
   * picks another role. A null or empty role blocks nothing. `sendMember` repeats the check when
   * saving.
   */
  protected readonly blockPermissions = computed(() => {
    const role = this.role();
    return !!role && !this.userAccessControlService.mayEditAccessSettingsByScopes(role);
  });

  ngOnInit(): void {
    void this.loadMember();
  }

  protected async loadMember(): Promise<void> {
    // Clears an earlier failure, so that the method can be called again to retry.
    this.hasFailed.set(false);
    try {
      // Reloads the roles too, because a colleague may have just created the member's role.
      const [{ profile, ...details }, areRolesLoaded] = await Promise.all([
        this.userDetailsService.loadDetails(this.userGuid()),
        this.rolesQuery.refresh(),
      ]);
      // If the user has already left the editor, a late response must not open another page.
      if (this.destroyRef.destroyed) return;
      // Caught below and, not being an HTTP 403, shown as a load failure.
      if (!profile) throw new Error(`There is no profile of ${this.userGuid()}`);
      // A failed refresh of the roles is tolerated if the member's role is already in the store.
      // For example, false from `refresh` with a stored role opens the editor, and false with an
      // unknown role ends in `hasFailed`.
      const isRoleKnown = areRolesLoaded || this.rolesQuery.hasEntity(profile.role);
      if (!isRoleKnown) {
        this.hasFailed.set(true);
        return;
      }
      // Must come before `fillFormWith`, which ends the loading state and shows the form.
      if (!(await this.mayEdit(profile))) {
        this.toastNotifications.openDefaultAccessError();
        await this.openMemberDetails();
        return;
      }
      this.fillFormWith(profile, details);
    } catch (error) {
      // `UserDetailsService` has already shown the error.
      if (this.destroyRef.destroyed) return;
      // A 403 means that the user may not load these details, so they are sent to the member's
      // page rather than shown a load failure.
      const isForbidden = error instanceof HttpErrorResponse && error.status === 403;
      if (isForbidden) await this.openMemberDetails();
      else this.hasFailed.set(true);
      // Without this return, the settings could open on top of a failed load.
      return;
    }
    // Only the presence of the parameter counts, not its value. Runs last, so the dialog opens
    // over a filled form.
    if (this.route.snapshot.queryParamMap.has(SETTINGS_QUERY_PARAM)) this.openSettings();
  }

  protected openSettings(): void {
    const user = this.user();
    // Does nothing while the member isn't in the users store.
    if (user) openSettingsDialog(this.dialog, { userId: user.id });
  }

  protected handleAction(event: UserActionEvent): void {
    // `begin` locks the page, because `save` returns at once while `loading` is true. `fail`
    // unlocks it and leaves the entered values untouched. `finish` keeps it locked, since the page
    // is about to close.
    const tracker: ActionProgressTracker = {
      begin: () => this.loading.set(true),
      finish: () => {
        // The user may already be editing another member, whose changes would be lost.
        if (this.destroyRef.destroyed) return;
        // Must precede the navigation, so that the abandoned edits no longer count as unfinished.
        // The base class passes this value on to `WindowUnloadController`.
        this.editorStateController.formDirty$.next(false);
        void this.router.navigate([...this.membersRouting.view]);
      },
      fail: () => this.loading.set(false),
    };
    void this.userActionsController.handleAction(event, tracker);
  }

  protected override sendMember(
    editedForm: MemberFormValue,
    initialForm: MemberFormValue,
    picture: string | null,
  ): Promise<UserDetailsOperation> {
    // The update is built in a callback from the stored member, not from the form alone. Both form
    // values are passed along, since only their difference tells what the user has changed.
    return this.userDetailsService.putDetails(this.userGuid(), (storedMember) => {
      const update = applyMemberChanges(storedMember, initialForm, editedForm);
      // The update may carry no role. The stored role then decides about the numbers.
      const role = update.profile.role ?? storedMember.profile.role;
      // Uses the role as it will be after the save. If the user edits the numbers and then picks a
      // role that fails this check, null is sent and the number edits are dropped.
      const mayEditNumbers = this.userAccessControlService.mayEditAccessSettingsByScopes(role);
      return {
        ...update,
        avatar_base64: picture,
        access_settings: mayEditNumbers ? update.access_settings : null,
      };
    });
  }

  protected override leavePage(): Promise<unknown> {
    // The saved profile that the base class passes is ignored, because the guid from the input is
    // enough for the link.
    return this.openMemberDetails();
  }

  private async mayEdit(profile: User): Promise<boolean> {
    const isAllowed = await this.userAccessControlService.mayEditUserProfile(profile.role);
    // Both conditions must hold: a member in manage mode is refused even if the user may edit
    // profiles with that role.
    return isAllowed && !this.roleRightsService.isUserInManageMode(profile);
  }

  private fillFormWith(profile: User, details: Omit<UserDetails, 'profile'>): void {
    // The default covers only a missing address (undefined), so the mapper below receives null in
    // that case.
    const { access_settings: accessSettings, emergency_address: address = null } = details;
    const { viewState$ } = this.editorStateController;
    // Legacy members have no permissions section.
    if (profile.is_legacy && viewState$.value === 'permissions') viewState$.next('profile');
    // The fake role makes `showPermissions` false, which removes the permissions entry for legacy
    // members.
    const selectedRoleOption = profile.is_legacy ? LEGACY_FAKE_ROLE_ID : profile.role;
    // Needs a value for all four controls, because `setValue` throws if one is missing. The same
    // object becomes the baseline for detecting changes.
    this.fillForm({
      profile: fromUserProfile(profile),
      address: toEmergencyAddressSettings(address, profile.non_us_country),
      access_settings: accessSettings ? toAccessSettingsUpdate(accessSettings) : null,
      role: selectedRoleOption,
    });
  }

  /**
   * Resolves to false if the navigation is cancelled, for example by a guard.
   */
  private openMemberDetails(): Promise<boolean> {
    return this.router.navigate([...this.membersRouting.view, this.userGuid()]);
  }
}
