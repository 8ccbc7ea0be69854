import { AnalyticsScreenName } from '@core/analytics/analytics-names.model';
import type { AuthInfo } from '@core/config/config-document.model';
import { LegacyRoutePaths } from '@core/routing/route-paths.model';

export type LegacyPageTarget = { path: string; screen: string };

/** The pages of the web console that can be framed, by the first part of the path after "legacy". */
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
  /** The user for whom a manager is acting. Null if there is no manager. */
  managed: Pick<AuthInfo, 'tenantId' | 'userId'> | null;
};

/** Returns null if ".." in the path would lead to a page that the user may not view. */
export function buildFrameAddress(request: FrameRequest): string | null {
  const { webuiBaseUrl, target, subPath, query, fragment, managed } = request;
  if (subPath.some((segment) => segment === '.' || segment === '..')) return null;
  // Only the path, the query and the fragment are changed, so that the route can't lead to another site.
  const address = new URL(webuiBaseUrl);
  const base = address.pathname.replace(/\/$/, '');
  address.pathname = [base + target.path, ...subPath.map(encodeURIComponent)].join('/');
  const parameters = new URLSearchParams(query.map(([name, value]) => [name, value]));
  if (managed) {
    const identity = { InstanceId: managed.tenantId, UserId: managed.userId };
    for (const [name, value] of Object.entries(identity)) {
      parameters.delete(name); // Unlike `set`, this moves the parameter to the end
      parameters.append(name, value);
    }
  }
  address.search = parameters.toString();
  address.hash = fragment ?? '';
  return address.href;
}
