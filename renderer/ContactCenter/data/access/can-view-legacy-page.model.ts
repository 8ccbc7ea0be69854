import { LegacyRoutePaths } from '@core/routing/route-paths.model';

const scopesByPath: Readonly<Record<string, string | undefined>> = {
  [LegacyRoutePaths.callFlow]: 'callflow',
  [LegacyRoutePaths.numbers]: 'numbers',
  [LegacyRoutePaths.account]: 'account',
  [LegacyRoutePaths.api]: 'integrations:api',
  [LegacyRoutePaths.crm_integrations]: 'integrations:crm',
};

/**
 * Whether the user may open a page of the web console. Pages without an entry in `scopesByPath` are
 * open to everybody.
 */
export function canViewLegacyPage(
  path: string,
  rights: { isAllowed(action: string, scope: string): boolean },
): boolean {
  const requiredScope = scopesByPath[path];
  if (!requiredScope) return true;
  return rights.isAllowed('view', requiredScope);
}
