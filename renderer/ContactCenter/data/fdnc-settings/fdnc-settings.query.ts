/*
 * Exposes the settings to readers and passes the base class's load options on to the store, which
 * does the loading.
 */
import { inject, Service } from '@angular/core';
import { BaseQuery } from '@core/store/base-query';
import type { FdncSettings } from './fdnc-settings.model';
import { FdncSettingsStore } from './fdnc-settings.store';

@Service()
export class FdncSettingsQuery extends BaseQuery<Partial<FdncSettings>> {
  constructor() {
    const store = inject(FdncSettingsStore);
    super(store, (options) => store.init(options));
  }
}
