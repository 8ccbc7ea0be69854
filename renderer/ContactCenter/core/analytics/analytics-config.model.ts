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
  /** Properties that are added to every analytics event. */
  extraFields: EventProperties;
};

export type AnalyticsConfig = {
  disabled: boolean;
  providers: { id: 'mixpanel'; config: MixpanelConfig }[];
};

/**
 * Managers with these roles don't belong to the tenant. Their events would distort the statistics
 * about the tenant's users.
 */
const externalManagerRoles = ['SuperAdmin', 'ResellerAdmin', 'ResellerUser'];

export const isAnalyticsDisabled = ({ managerInfo }: ConfigDocument): boolean =>
  externalManagerRoles.includes(managerInfo?.managerRole ?? '');

/** Call this after the Mixpanel library has loaded. */
export function toAnalytics(
  configDocument: ConfigDocument,
  { mixpanel, navigator }: { mixpanel?: Mixpanel; navigator: { userAgent: string } },
): AnalyticsConfig {
  const { analytics, profile } = configDocument;
  const disabled = isAnalyticsDisabled(configDocument);
  const apiToken = analytics?.mixpanelToken;
  if (!apiToken || !mixpanel) return { disabled, providers: [] };
  const extraFields = { 'User-Agent': navigator.userAgent };
  const config = { apiToken, mixpanelRef: mixpanel, userId: profile.login, extraFields };
  return { disabled, providers: [{ id: 'mixpanel', config }] };
}
