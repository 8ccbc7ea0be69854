/*
 * Sends events to one Mixpanel project as soon as the library has loaded.
 */
import type { EventProperties, Mixpanel, MixpanelConfig } from './analytics-config.model';
import type { AnalyticsProvider } from './analytics.service';

export class MixpanelProvider implements AnalyticsProvider {
  private readonly extraFields: EventProperties;
  /** The Mixpanel instance that sends the events. `mixpanelRef` itself can't send any. */
  private readonly library: Promise<Mixpanel>;

  constructor({ apiToken, mixpanelRef, userId, extraFields }: MixpanelConfig) {
    this.extraFields = extraFields;
    this.library = new Promise((resolve) => {
      const loaded = (library: Mixpanel) => {
        // Identifies the user before the promise resolves, so no event is tracked ahead of it.
        library.identify(userId);
        resolve(library);
      };
      mixpanelRef.init(apiToken, { loaded });
    });
  }

  sendEvent(name: string, screen: string, properties?: EventProperties): void {
    // Later spreads win, so a `Screen` in `properties` replaces the argument `screen`.
    const allProperties = { Screen: screen, ...this.extraFields, ...properties };
    void this.library.then((library) => library.track(name, allProperties));
  }
}
