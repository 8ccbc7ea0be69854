/*
 * Creates the analytics providers once, from the loaded configuration, and hands each event to all
 * of them. Page views are ordinary events with a composed name. Callers get no result and don't
 * wait.
 */
import { inject, Service } from '@angular/core';
import { ANALYTICS_CONFIG } from './analytics-config';
import type { AnalyticsConfig, EventProperties } from './analytics-config.model';
import type { AnalyticsEventName, ComposedEventName } from './analytics-names.model';
import { MixpanelProvider } from './mixpanel-provider';

export type AnalyticsProvider = {
  sendEvent(name: string, screen: string, properties?: EventProperties): void;
};

function createProviders({ disabled, providers }: AnalyticsConfig): AnalyticsProvider[] {
  const enabledProviders = disabled ? [] : providers;
  if (enabledProviders.length === 0) console.warn('analytics: no initial providers');
  return enabledProviders.map(({ config }) => new MixpanelProvider(config));
}

/** Sends events to Mixpanel. Events are queued until the configuration has loaded. */
@Service()
export class AnalyticsService {
  private readonly providers = inject(ANALYTICS_CONFIG).then(createProviders, (error: unknown) => {
    // The page works without analytics, so the user doesn't need to know about the error.
    console.warn('[AnalyticsService]:', error);
    // With an empty list, the loop in `sendEvent` does nothing, so events are dropped after a
    // failed load.
    return [];
  });

  sendEvent(
    name: AnalyticsEventName | ComposedEventName,
    screen: string,
    properties?: EventProperties,
  ): void {
    // Callbacks of one promise run in the order in which they were added, so queued events keep
    // their order.
    void this.providers.then((providers) => {
      for (const provider of providers) provider.sendEvent(name, screen, properties);
    });
  }

  sendPageView(screen: string, tab?: string): void {
    this.sendEvent(`Page_View_${screen}`, screen, tab ? { Tab: tab } : undefined);
  }
}
