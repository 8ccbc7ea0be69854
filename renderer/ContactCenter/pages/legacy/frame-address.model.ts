import { AnalyticsScreenName } from '@core/analytics/analytics-names.model';
import type { AuthInfo } from '@core/config/config-document.model';
import { LegacyRoutePaths } from '@core/routing/route-paths.model';

export type LegacyPageTarget = { path: string; screen: string };

/**
 * The web console pages that can be shown in the iframe, keyed by the path segment after "legacy".
 */
const targets: Readonly<Record<string, LegacyPageTarget>> = {
  [LegacyRoutePaths.callFlow]: { path: '/Flows', screen: AnalyticsScreenName.CallFlow },
  [LegacyRoutePaths.team]: { path: '/Veranta/team', screen: AnalyticsScreenName.Team },
  [LegacyRoutePaths.numbers]: { path: '/Channels/Numbers', screen: AnalyticsScreenName.Numbers },
  [LegacyRoutePaths.api]: { path: '/Settings/Api', screen: AnalyticsScreenName.Api },
  [LegacyRoutePaths.crm_integrations]: {
    path: '/Veranta/marketplace',
    screen: AnalyticsScreenName.CRMIntegrations,
  },
  [LegacyRoutePaths.settings]: { path: '/Profile', screen: AnalyticsScreenName.Settings },
  [LegacyRoutePaths.account]: { path: '/Account', screen: AnalyticsScreenName.Account },
};

export const findTarget = (path: string | undefined): LegacyPageTarget | null =>
  path !== undefined && Object.hasOwn(targets, path) ? (targets[path] ?? null) : null;

type FrameRequest = {
  webuiBaseUrl: string;
  target: LegacyPageTarget;
  subPath: readonly string[];
  query: readonly (readonly [name: string, value: string])[];
  fragment: string | null;
  /** The user whose account a manager is viewing. Null if users are viewing their own account. */
  managedUser: Pick<AuthInfo, 'tenantId' | 'userId'> | null;
};

/**
 * Returns null for "." or ".." in the path, which could lead to a page that the user may not view.
 */
export function buildFrameAddress(request: FrameRequest): string | null {
  const { webuiBaseUrl, target, subPath, query, fragment, managedUser } = request;
  if (subPath.some((segment) => segment === '.' || segment === '..')) return null;
  // Set only the path, the query and the fragment, so that the route can't lead to another site.
  const address = new URL(webuiBaseUrl);
  const basePath = address.pathname.replace(/\/$/, '');
  address.pathname = [basePath + target.path, ...subPath.map(encodeURIComponent)].join('/');
  const parameters = new URLSearchParams();
  for (const [name, value] of query) parameters.append(name, value);
  if (managedUser) {
    setLastParameter(parameters, 'InstanceId', managedUser.tenantId);
    setLastParameter(parameters, 'UserId', managedUser.userId);
  }
  address.search = parameters.toString();
  address.hash = fragment ?? '';
  return address.href;
}

/**
 * Sets a parameter and moves it to the end. `set` would leave an existing parameter in its place.
 */
function setLastParameter(parameters: URLSearchParams, name: string, value: string): void {
  parameters.delete(name);
  parameters.append(name, value);
}
