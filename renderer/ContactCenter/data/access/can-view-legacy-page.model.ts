import { LegacyRoutePaths } from '@core/routing/route-paths.model';

const scopes: Readonly<Record<string, string | undefined>> = {
  [LegacyRoutePaths.callFlow]: 'callflow',
  [LegacyRoutePaths.numbers]: 'numbers',
  [LegacyRoutePaths.account]: 'account',
  [LegacyRoutePaths.api]: 'integrations:api',
  [LegacyRoutePaths.crm_integrations]: 'integrations:crm',
};

/**
 * Whether the user may open a page of the web console. Pages without an entry in `scopes` are open
 * to everybody.
 */
export function canViewLegacyPage(
  path: string,
  rights: { isAllowed(action: string, scope: string): boolean },
): boolean {
  const scope = scopes[path];
  return !scope || rights.isAllowed('view', scope);
}
