import type { BasicAccess, ReportsAccess } from '@data/roles/role.model';
import type { MayGrant, Right } from './option-area.model';
import { resultingBasicActionForReports, resultingReportAction } from './permission-actions.model';

/**
 * Selecting "No access" changes only `action`, so that the user can switch back without losing the
 * other choices.
 */
export type ReportsChoice = {
  action: Extract<BasicAccess, 'view' | 'none'>;
  kind: Extract<ReportsAccess, 'viewAll' | 'viewBasic' | 'none'>;
  hasExport: boolean;
};

export const reportsRights = {
  viewAll: ['full', 'reports:advanced'],
  viewBasic: ['full', 'reports:basic'],
  export: ['full', 'reports:exports'],
} as const satisfies Partial<Record<ReportsAccess, Right>>;

export const readReportsChoice = (rights: readonly ReportsAccess[]): ReportsChoice => ({
  action: resultingBasicActionForReports(rights) === 'none' ? 'none' : 'view',
  kind: resultingReportAction(rights) as ReportsChoice['kind'],
  hasExport: rights.includes('export'),
});

export function listReportsRights({ action, kind, hasExport }: ReportsChoice): ReportsAccess[] {
  if (action === 'none') return ['none'];
  return [...(kind === 'none' ? [] : [kind]), ...(hasExport ? ['export' as const] : [])];
}

/**
 * Gives the role access to reports. Restores the kind of reports that was selected earlier. If
 * there is none, selects the broadest kind that the signed-in user may grant.
 */
export function allowReports(choice: ReportsChoice, mayGrant: MayGrant): ReportsChoice {
  if (choice.kind !== 'none') return { ...choice, action: 'view' };
  const kind = (['viewAll', 'viewBasic'] as const).find((value) => mayGrant(reportsRights[value]));
  return { action: 'view', kind: kind ?? 'none', hasExport: mayGrant(reportsRights.export) };
}

/**
 * Turns report downloads on or off. If the role can neither see nor download reports, selects "No
 * access".
 */
export function toggleExport(choice: ReportsChoice): ReportsChoice {
  const hasExport = !choice.hasExport;
  const action = choice.kind === 'none' && !hasExport ? 'none' : choice.action;
  return { ...choice, action, hasExport };
}
