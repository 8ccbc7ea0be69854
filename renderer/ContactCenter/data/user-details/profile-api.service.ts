/*
 * Separates what callers need from how it is sent: the abstract class is the contract and can
 * serve as an injection token, which an interface could not, and the HTTP class turns each method
 * into one `send` call.
 */
import { Service } from '@angular/core';
import type { OnboardingState } from '@core/config/config-document.model';
import { RestApiService } from '@core/http/rest-api.service';
import type { EmergencyAddressSettings, UserUpdateAnswer } from './user-details.model';

/** Saves the settings that users choose during onboarding. */
export abstract class ProfileApiService {
  abstract updateOnboardingState(state: OnboardingState): Promise<unknown>;
  abstract updateTimezone(body: { timezone_id: string }): Promise<UserUpdateAnswer>;
  abstract updateEmergencyAddress(settings: EmergencyAddressSettings): Promise<UserUpdateAnswer>;
}

/**
 * With `autoProvided: false`, this class must be listed in providers before it can be injected.
 */
@Service({ autoProvided: false })
export class HttpProfileApiService extends RestApiService implements ProfileApiService {
  protected readonly serviceLogName = 'ProfileApiService';

  updateOnboardingState(onboardingState: OnboardingState): Promise<unknown> {
    // The state is wrapped in an `onboardingState` property, while the other two methods send
    // their argument as the whole body.
    return this.send('updateOnboardingState', 'POST', ['updateOnboardingInfoUrl'], {
      body: { onboardingState },
    });
  }

  updateTimezone(body: { timezone_id: string }): Promise<UserUpdateAnswer> {
    return this.send('updateTimezone', 'PUT', ['updateTimezoneUrl'], { body });
  }

  updateEmergencyAddress(body: EmergencyAddressSettings): Promise<UserUpdateAnswer> {
    return this.send('updateEmergencyAddress', 'PUT', ['updateEmergencyAddressUrl'], { body });
  }
}
