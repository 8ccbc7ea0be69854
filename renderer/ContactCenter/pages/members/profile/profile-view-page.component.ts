/*
 * Shows the signed-in user's profile, with the actions to edit it and to change the password. The
 * constructor starts a load, while `details` reads whatever `UserDetailsQuery` holds for the guid
 * in the configuration. The name, time zone, address and password rule are all computed from
 * `details`, so they change together when the store gets newer data. The answer of the load itself
 * is used only to set `hasFailed`.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { RouterLink } from '@angular/router';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { membersRouting } from '@core/routing/members-routing';
import { PhonePipe } from '@core/utils/pipes/phone.pipe';
import { toMailLink } from '@core/utils/text-utils.model';
import { ProfileAccessService } from '@data/access/profile-access.service';
import { UserIconComponent } from '@data/people/user-icon.component';
import { UserRoleContainerComponent } from '@data/people/user-role-container.component';
import { formatEmergencyAddressLine } from '@data/user-details/user-details.model';
import { UserDetailsQuery } from '@data/user-details/user-details.query';
import { UserDetailsService } from '@data/user-details/user-details.service';
import { getFullUserName } from '@data/users/user-rules.model';
import { LoadFailureComponent } from '@ui-kit/empty-results/load-failure.component';
import { IconChangePasswordComponent, IconPencilComponent } from '@ui-kit/icons/icons.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { WebphoneComponent } from '@webphone/panel/webphone.component';
import type { WebphoneItemSize } from '@webphone/panel/ui-state/webphone-ui-state.store';
import { UserActionsController } from '../actions/user-actions.controller';
import { FORWARDING_COUNT } from '../profile-form/member-profile-mapper.model';

const NO_OWN_PASSWORD =
  'You cannot change your password. Please contact your administrator for assistance.';

/** The page where users see their own profile. */
@Component({
  selector: 'app-profile-view-page',
  imports: [
    LoadFailureComponent,
    IconChangePasswordComponent,
    IconPencilComponent,
    PhonePipe,
    RouterLink,
    TooltipDirective,
    UserIconComponent,
    UserRoleContainerComponent,
    WebphoneComponent,
  ],
  templateUrl: './profile-view-page.component.html',
  styleUrls: ['../editor/member-form-page.scss', './profile-view-page.component.scss'],
})
export class ProfileViewPageComponent {
  private readonly profileAccessService = inject(ProfileAccessService);
  private readonly userActionsController = inject(UserActionsController);
  private readonly userDetailsService = inject(UserDetailsService);
  /**
   * Holds the whole configuration, from which this class reads the user's guid and the list of
   * time zones.
   */
  private readonly config = inject(ConfigStateQuery).selectSignal((config) => config.getValue());

  protected readonly editLink = inject(membersRouting).editProfile;
  protected readonly mayEdit = computed(() => this.profileAccessService.mayEditProfile());
  protected readonly webphoneState = signal<WebphoneItemSize>('small');
  protected readonly hasFailed = signal(false);
  /**
   * The signed-in user's details. The page shows the cached details until it has loaded the latest
   * ones.
   */
  protected readonly details = inject(UserDetailsQuery).selectSignal((details) => {
    // The guid comes from the configuration and not from the load, so cached details can be found
    // before the request has finished.
    const storedDetails = details.getEntity(this.config().profile?.userGuid ?? '');
    // Details without a profile count as no details. Rebuilding the object tells the compiler that
    // `profile` is present, so the signals below need only one null check.
    return storedDetails?.profile ? { ...storedDetails, profile: storedDetails.profile } : null;
  });
  protected readonly name = computed(() => getFullUserName(this.details()?.profile));
  /**
   * Undefined while the zones or the details are missing, or if no zone has the profile's id.
   */
  protected readonly timezone = computed(
    () =>
      this.config().timeZones?.find(({ Id }) => Id === this.details()?.profile.timezone_id)?.Name,
  );
  /**
   * Null for a user with a non-US country, even if an address is stored, and null if there is no
   * address.
   */
  protected readonly address = computed(() => {
    const { profile, emergency_address: address } = this.details() ?? {};
    return profile?.non_us_country || !address ? null : formatEmergencyAddressLine(address);
  });
  /**
   * A missing flag counts as permission, so this is also true while there are no details.
   */
  protected readonly mayChangePassword = computed(
    () => !this.details()?.profile.disableSelfResetPassword,
  );
  protected readonly passwordTooltip = computed(() =>
    this.mayChangePassword() ? 'Change password' : NO_OWN_PASSWORD,
  );
  /**
   * Indexes from 0 to `FORWARDING_COUNT - 1`, which give the template a fixed number of slots,
   * however many numbers the profile has. A count of 3 would give 0, 1 and 2.
   */
  protected readonly phoneSlots = Array.from({ length: FORWARDING_COUNT }, (_, index) => index);
  /**
   * A template can reach only members of its class, so the imported function is exposed here.
   */
  protected readonly toMailLink = toMailLink;

  constructor() {
    void this.load();
  }

  /**
   * Resets `hasFailed` before the request, so a repeated load doesn't keep showing the earlier
   * failure.
   */
  protected async load(): Promise<void> {
    this.hasFailed.set(false);
    const details = await this.userDetailsService.loadFullProfile();
    this.hasFailed.set(!details); // `UserDetailsService` has already shown the error
  }

  /**
   * The guid comes from the caller, while `isMe` is fixed to true because this page shows the
   * user's own profile.
   */
  protected changePassword(guid: string): void {
    void this.userActionsController.handleAction({ guid, action: 'change-password', isMe: true });
  }
}
