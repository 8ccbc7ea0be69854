import { inject, Service } from '@angular/core';
import type { OnboardingState } from './config-document.model';
import { ConfigStore } from './config.store';

@Service()
export class ConfigStateService {
  private readonly configStore = inject(ConfigStore);

  /** Changes only the local copy. The caller has already saved the ringtone in the backend. */
  updateRingFile(webPhoneRingtone: string): void {
    this.configStore.update(({ webPhoneSettings }) => ({
      webPhoneSettings: webPhoneSettings && { ...webPhoneSettings, webPhoneRingtone },
    }));
  }

  /** Changes only the local copy. The caller has already saved the state in the backend. */
  updateOnboardingState(onboardingState: OnboardingState): void {
    this.configStore.update({ onboardingInfo: { onboardingState } });
  }

  reload(): Promise<void> {
    return this.configStore.reload();
  }

  reloadInBackground(): Promise<void> {
    return this.configStore.reloadInBackground();
  }

  refresh(): Promise<void> {
    return this.configStore.refresh();
  }
}
