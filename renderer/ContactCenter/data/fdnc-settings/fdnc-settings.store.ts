import { inject, Service } from '@angular/core';
import { BaseStore } from '@core/store/base-store';
import type { FdncSettings } from './fdnc-settings.model';
import { FdncSettingsApiService } from './fdnc-settings-api.service';

/** Empty until loaded. */
@Service()
export class FdncSettingsStore extends BaseStore<Partial<FdncSettings>> {
  private readonly fdncSettingsApiService = inject(FdncSettingsApiService);

  constructor() {
    super({ loading: true }, { name: 'fdnc-settings' });
  }

  /** The store stays in its loading state after a failure, since "off" would be a guess. */
  async init(): Promise<boolean> {
    this.update({ ...(await this.fdncSettingsApiService.loadSettings()), loading: false });
    return true;
  }
}
