import { inject, Service } from '@angular/core';
import type { OnboardingState } from '@core/config/config-document.model';
import { ConfigStateService } from '@core/config/config-state.service';
import { HeaderNotificationsService } from '@core/notices/header-notifications.service';
import { ProfileApiService } from './profile-api.service';
import type { EmergencyAddressSettings, UserUpdateAnswer } from './user-details.model';

/** Saves the user's settings and progress during onboarding. Throws if a request fails. */
@Service()
export class OnboardingService {
  private readonly profileApiService = inject(ProfileApiService);
  private readonly configStateService = inject(ConfigStateService);
  private readonly headerNotificationsService = inject(HeaderNotificationsService);

  async updateOnboardingState(state: OnboardingState): Promise<void> {
    await this.profileApiService.updateOnboardingState(state);
    // Changes the state in the store instead of reloading the configuration, because a failed
    // reload would send the user back to onboarding.
    this.configStateService.updateOnboardingState(state);
  }

  updateTimezone(body: { timezone_id: string }): Promise<UserUpdateAnswer> {
    return this.profileApiService.updateTimezone(body);
  }

  updateEmergencyAddress(settings: EmergencyAddressSettings): Promise<UserUpdateAnswer> {
    return this.profileApiService.updateEmergencyAddress(settings);
  }

  handleOnboardingComplete(): void {
    void this.configStateService.reload();
    void this.headerNotificationsService.syncNotifications();
  }
}
