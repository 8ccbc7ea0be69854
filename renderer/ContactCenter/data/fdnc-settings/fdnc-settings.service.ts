import { inject, Service } from '@angular/core';
import type { FdncSettings } from './fdnc-settings.model';
import { FdncSettingsApiService } from './fdnc-settings-api.service';
import { FdncSettingsStore } from './fdnc-settings.store';

@Service()
export class FdncSettingsService {
  private readonly fdncSettingsApiService = inject(FdncSettingsApiService);
  private readonly fdncSettingsStore = inject(FdncSettingsStore);

  /** Throws when the change fails; the caller shows the error. */
  async update(isEnabled: boolean): Promise<FdncSettings> {
    this.fdncSettingsStore.setLoading(true);
    try {
      const settings = await this.fdncSettingsApiService.updateSettings(isEnabled);
      this.fdncSettingsStore.update(settings);
      return settings;
    } finally {
      this.fdncSettingsStore.setLoading(false);
    }
  }
}
