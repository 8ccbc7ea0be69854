import { inject, Service } from '@angular/core';
import { isCheckOn } from './fdnc-settings.model';
import { FdncSettingsApiService } from './fdnc-settings-api.service';
import { FdncSettingsQuery } from './fdnc-settings.query';
import { FdncSettingsStore } from './fdnc-settings.store';

@Service()
export class FdncSettingsService {
  private readonly fdncSettingsApiService = inject(FdncSettingsApiService);
  private readonly fdncSettingsQuery = inject(FdncSettingsQuery);
  private readonly fdncSettingsStore = inject(FdncSettingsStore);

  /** Throws if the change fails, so that the caller can show the error. */
  async update(isEnabled: boolean): Promise<void> {
    this.fdncSettingsStore.setLoading(true);
    try {
      const settings = await this.fdncSettingsApiService.updateSettings(isEnabled);
      this.fdncSettingsStore.update(settings);
    } catch (error) {
      // The setting may have changed despite the error, for example if only the response was lost.
      await this.fdncSettingsQuery.reload();
      const { error: reloadError, ...settings } = this.fdncSettingsStore.getValue();
      const hasChangedAnyway = !reloadError && isCheckOn(settings) === isEnabled;
      if (!hasChangedAnyway) throw error;
    } finally {
      this.fdncSettingsStore.setLoading(false);
    }
  }
}
