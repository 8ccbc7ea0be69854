import { DOCUMENT, inject, InjectionToken } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ConfigStateQuery } from '../config/config-state.query';
import { loadScript } from '../platform/load-script';
import { WINDOW } from '../platform/window';
import {
  isAnalyticsDisabled,
  toAnalytics,
  type AnalyticsConfig,
  type Mixpanel,
} from './analytics-config.model';

declare global {
  interface Window {
    mixpanel?: Mixpanel;
  }
}

const mixpanelScript = 'https://cdn.mxpnl.com/libs/mixpanel-2-latest.min.js';

/**
 * Resolves after the configuration document has loaded, because the document contains the Mixpanel
 * token and the user.
 */
export const ANALYTICS_CONFIG = new InjectionToken<Promise<AnalyticsConfig>>('analytics.config', {
  factory: async () => {
    const window = inject(WINDOW);
    const document = inject(DOCUMENT);
    const configDocument = await firstValueFrom(inject(ConfigStateQuery).$config);
    if (!isAnalyticsDisabled(configDocument) && configDocument.analytics?.mixpanelToken) {
      // Mixpanel's official snippet creates this object. Without it, the library doesn't start.
      Object.assign(window, { mixpanel: { _i: [], __SV: 1.2 } });
      await loadScript(document, mixpanelScript);
    }
    return toAnalytics(configDocument, window);
  },
});
