import type { ConfigDocument } from '../config/config-document.model';

export type EventProperties = Record<string, unknown>;

/** The part of the Mixpanel library that we use. */
export type Mixpanel = {
  init(token: string, options: { loaded: (library: Mixpanel) => void }): void;
  identify(userId: string): void;
  track(name: string, properties: EventProperties): void;
};

export type MixpanelConfig = {
  apiToken: string;
  mixpanelRef: Mixpanel;
  userId: string;
  /** Added to every event. */
  extraFields: EventProperties;
};

export type AnalyticsConfig = {
  disabled: boolean;
  providers: { id: 'mixpanel'; config: MixpanelConfig }[];
};

/**
 * People with these roles work in the tenant's name. Their events would distort the figures about
 * the tenant's users.
 */
const outsideRoles = ['SuperAdmin', 'ResellerAdmin', 'ResellerUser'];

export function toAnalytics(
  { analytics, managerInfo, profile }: ConfigDocument,
  { mixpanel, navigator }: { mixpanel?: Mixpanel; navigator: { userAgent: string } },
): AnalyticsConfig {
  const disabled = outsideRoles.includes(managerInfo?.managerRole ?? '');
  const apiToken = analytics?.mixpanelToken;
  if (!apiToken || !mixpanel) return { disabled, providers: [] };
  const extraFields = { 'User-Agent': navigator.userAgent };
  const config = { apiToken, mixpanelRef: mixpanel, userId: profile.login, extraFields };
  return { disabled, providers: [{ id: 'mixpanel', config }] };
}
