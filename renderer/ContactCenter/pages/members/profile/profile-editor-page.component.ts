/*
 * Loads the user's own profile and emergency address, fills the form with them and sends the
 * edited values back. `MemberFormPageBase` provides the form handling, and this class overrides
 * its steps for sending the member and for leaving the page. The guid from the loaded profile also
 * selects the matching entity from `UsersQuery`. A load without a profile sets `hasFailed` and
 * leaves the form unfilled.
 */
import { Component, inject, type OnInit, signal } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { ConfigStateService } from '@core/config/config-state.service';
import { HeaderNotificationsService } from '@core/notices/header-notifications.service';
import { membersRouting } from '@core/routing/members-routing';
import { isNotFail } from '@core/utils/operation-status.model';
import { UserCardComponent } from '@data/people/user-card.component';
import { EmergencyAddressEditorComponent } from '@data/user-details/address/emergency-address-editor.component';
import { toEmergencyAddressSettings } from '@data/user-details/address/emergency-address.model';
import type { UserDetailsOperation } from '@data/user-details/user-details-api.service';
import { UserDetailsService } from '@data/user-details/user-details.service';
import type { UserActionEvent } from '@data/users/user-actions.model';
import { UsersQuery } from '@data/users/users.query';
import { LoadFailureComponent } from '@ui-kit/empty-results/load-failure.component';
import { WebphoneComponent } from '@webphone/panel/webphone.component';
import { UserActionsController } from '../actions/user-actions.controller';
import { applyMemberChanges, type MemberFormValue } from '../editor/member-changes.model';
import { MemberFormHeaderComponent } from '../editor/member-form-header.component';
import { MemberFormPageBase } from '../editor/member-form-page.base';
import {
  MembersEditorMenuComponent,
  MembersEditorMenuLoadingComponent,
} from '../editor/members-editor-menu.component';
import { fromUserProfile } from '../profile-form/member-profile-mapper.model';
import { ProfileEditorFormComponent } from '../profile-form/profile-editor-form.component';

/** The page on which users edit their own profile and emergency address. */
@Component({
  selector: 'app-profile-editor-page',
  imports: [
    LoadFailureComponent,
    EmergencyAddressEditorComponent,
    MemberFormHeaderComponent,
    MembersEditorMenuComponent,
    MembersEditorMenuLoadingComponent,
    ProfileEditorFormComponent,
    ReactiveFormsModule,
    UserCardComponent,
    WebphoneComponent,
  ],
  templateUrl: './profile-editor-page.component.html',
  styleUrl: '../editor/member-form-page.scss',
})
export class ProfileEditorPageComponent extends MemberFormPageBase implements OnInit {
  private readonly configStateService = inject(ConfigStateService);
  private readonly headerNotificationsService = inject(HeaderNotificationsService);
  private readonly userActionsController = inject(UserActionsController);
  private readonly userDetailsService = inject(UserDetailsService);

  protected readonly profileLink = inject(membersRouting).viewProfile;
  protected readonly hasFailed = signal(false);
  /**
   * Set by `loadProfile`, because the guid is known only from the answer. The `user` lookup below
   * reads it.
   */
  private readonly userGuid = signal('');
  protected readonly user = inject(UsersQuery).selectSignal((users) =>
    users.getEntity(this.userGuid()),
  );

  /**
   * Selects the profile view before the request starts. The load isn't awaited, so the page
   * renders before the form has its values.
   */
  ngOnInit(): void {
    this.editorStateController.viewState$.next('profile');
    void this.loadProfile();
  }

  /**
   * Clears an earlier failure first, so the method can be called again after a failed attempt.
   */
  protected async loadProfile(): Promise<void> {
    this.hasFailed.set(false);
    // An empty answer becomes `{}`, so destructuring doesn't throw and the check below treats it
    // like an answer without a profile. A missing address becomes null.
    const { profile, emergency_address: address = null } =
      (await this.userDetailsService.loadFullProfile()) ?? {};
    if (!profile) {
      this.hasFailed.set(true);
      return;
    }
    this.userGuid.set(profile.userGuid);
    // The address conversion also needs the profile's `non_us_country`, so both parts have to come
    // from the same answer. Access settings and role are null, because this page fills in neither.
    this.fillForm({
      profile: fromUserProfile(profile),
      address: toEmergencyAddressSettings(address, profile.non_us_country),
      access_settings: null,
      role: null,
    });
  }

  protected handleAction(event: UserActionEvent): void {
    void this.userActionsController.handleAction(event);
  }

  /**
   * Passes a function instead of a finished object, so the changes between `initialForm` and
   * `editedForm` are applied to the stored member that `putProfile` supplies.
   */
  protected override async sendMember(
    editedForm: MemberFormValue,
    initialForm: MemberFormValue,
    picture: string | null,
  ): Promise<UserDetailsOperation> {
    // `avatar_base64` comes after the spread, so `picture` wins over a value with that key from
    // `applyMemberChanges`. This includes a null picture.
    const answer = await this.userDetailsService.putProfile((storedMember) => ({
      ...applyMemberChanges(storedMember, initialForm, editedForm),
      avatar_base64: picture,
    }));
    // Refreshes the configuration and the header notifications, which may depend on the profile
    // just saved. Neither call is awaited, so they don't delay the answer to the caller.
    if (isNotFail(answer.status)) {
      void this.configStateService.reload();
      void this.headerNotificationsService.syncNotifications();
    }
    // Failed answers are returned as well, so the caller has to check the status.
    return answer;
  }

  protected override leavePage(): Promise<unknown> {
    // Copies the link into a new array, because `navigate` expects a mutable one.
    return this.router.navigate([...this.profileLink]);
  }
}
