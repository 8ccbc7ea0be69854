import { inject, Service } from '@angular/core';
import { ConfigStore } from './config.store';

@Service()
export class ConfigStateService {
  private readonly configStore = inject(ConfigStore);

  /** Only here: the backend has been told already. */
  updateRingFile(webPhoneRingtone: string): void {
    this.configStore.update(({ webPhoneSettings }) => ({
      webPhoneSettings: webPhoneSettings && { ...webPhoneSettings, webPhoneRingtone },
    }));
  }

  reload(): Promise<void> {
    return this.configStore.reload();
  }

  refresh(): Promise<void> {
    return this.configStore.refresh();
  }
}
