import { AnalyticsScreenName } from '@core/analytics/analytics-names.model';
import type { AuthInfo } from '@core/config/config-document.model';
import { LegacyRoutePaths } from '@core/routing/route-paths.model';

export type LegacyPageTarget = { path: string; screen: string };

/** The pages of the web console that can be framed, by the first segment below "legacy". */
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
  /** Given while a manager works in the user's name. */
  managed: Pick<AuthInfo, 'tenantId' | 'userId'> | null;
};

/** Returns null for a path that would lead out of the page it begins with. */
export function buildFrameAddress(request: FrameRequest): string | null {
  const { webuiBaseUrl, target, subPath, query, fragment, managed } = request;
  if (subPath.some((segment) => segment === '.' || segment === '..')) return null;
  // Changing only these parts keeps the origin.
  const address = new URL(webuiBaseUrl);
  const base = address.pathname.replace(/\/$/, '');
  address.pathname = [base + target.path, ...subPath.map(encodeURIComponent)].join('/');
  const parameters = new URLSearchParams(query.map(([name, value]) => [name, value]));
  if (managed) {
    const identity = { InstanceId: managed.tenantId, UserId: managed.userId };
    for (const [name, value] of Object.entries(identity)) {
      parameters.delete(name); // goes to the end
      parameters.append(name, value);
    }
  }
  address.search = parameters.toString();
  address.hash = fragment ?? '';
  return address.href;
}
