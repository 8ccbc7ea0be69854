/*
 * Holds the do-not-call settings and fills itself from the API through `runLoad`, which gets the
 * request and the function that writes its answer.
 */
import { inject, Service } from '@angular/core';
import { BaseStore } from '@core/store/base-store';
import { type LoadOptions, runLoad } from '@core/store/run-load';
import type { FdncSettings } from './fdnc-settings.model';
import { FdncSettingsApiService } from './fdnc-settings-api.service';

/** Empty until the settings are loaded, so that pages don't show a wrong default value. */
@Service()
export class FdncSettingsStore extends BaseStore<Partial<FdncSettings>> {
  private readonly fdncSettingsApiService = inject(FdncSettingsApiService);

  constructor() {
    // Check `loading` before using the mode: `isCheckOn` returns true while the mode is still
    // missing.
    super({ loading: true }, { name: 'fdnc-settings' });
  }

  init(options?: LoadOptions): Promise<boolean> {
    return runLoad(
      this,
      () => this.fdncSettingsApiService.loadSettings(),
      (settings) => this.update(settings),
      options,
    );
  }
}
