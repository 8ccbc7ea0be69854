import {
  type Disposition,
  isAgentDisposition,
  isSystemDisposition,
  type SystemDispositionId,
} from '../../dispositions/disposition.model';
import type { MainStatus } from '../../statuses/main-status.model';
import {
  systemDispositionDescriptions,
  systemDispositionTooltip,
} from '../system-disposition-descriptions.model';
import type { ReportColumnSource } from './profile-definition.model';

/** The lists from which columns are created: one column for each disposition or status. */
export type ReportCatalogs = {
  dispositions: readonly Disposition[];
  /** Includes deleted statuses. */
  statuses: readonly MainStatus[];
  /** The role of the manager who is working on the tenant's behalf (manage mode). */
  managerRole: string | undefined;
};

/** A disposition or a status. Its fields replace the placeholders in column definitions. */
export type CatalogEntry = Readonly<Record<string, unknown>> & { id: string; name: string };

/** Makes the names of the agent dispositions unique, so that users can tell the columns apart. */
function makeNamesUnique(dispositions: readonly Disposition[]): Disposition[] {
  const names = new Set(dispositions.filter(isSystemDisposition).map(({ name }) => name));
  return dispositions.filter(isAgentDisposition).map((disposition) => {
    const name = makeUnique(disposition.name, (name) => !names.has(name));
    names.add(name);
    return { ...disposition, name };
  });
}

/** Appends " (1)", " (2)" and so on to a name that is already taken. */
export function makeUnique(name: string, isFree: (name: string) => boolean): string {
  if (isFree(name)) return name;
  for (let number = 1; ; number += 1) {
    const numbered = `${name} (${number})`;
    if (isFree(numbered)) return numbered;
  }
}

const addDescription = (disposition: Disposition): CatalogEntry => {
  const description = systemDispositionDescriptions[disposition.id as SystemDispositionId];
  return description
    ? { ...disposition, ...systemDispositionTooltip, ...description }
    : { ...disposition };
};

type StatusRule = Pick<MainStatus, 'systemPresence'> &
  Partial<Pick<MainStatus, 'isSystem' | 'isDeleted'>>;

const statusRules: Record<Exclude<ReportColumnSource, `${string}-dispositions`>, StatusRule> = {
  'available-system-statuses': { systemPresence: 'available', isSystem: true },
  'out-only-system-statuses': { systemPresence: 'outboundCallsOnly', isSystem: true },
  'available-custom-statuses': { systemPresence: 'available', isSystem: false },
  'on-a-call-system-statuses': { systemPresence: 'onCall', isSystem: true },
  'wrap-up-statuses': { systemPresence: 'wrapUp' },
  'on-a-call-custom-statuses': { systemPresence: 'onCall', isSystem: false },
  'non-call-activities-system-statuses': { systemPresence: 'dnd', isSystem: true },
  'non-call-activities-custom-statuses': { systemPresence: 'dnd', isSystem: false },
  'available-former-statuses': { systemPresence: 'available', isDeleted: true },
  'on-a-call-former-statuses': { systemPresence: 'onCall', isDeleted: true },
  'dnd-former-statuses': { systemPresence: 'dnd', isDeleted: true },
};

/** Returns the dispositions or statuses that get their own column. */
export function listEntries(
  { from, options }: { from: ReportColumnSource; options?: string },
  { dispositions, statuses }: ReportCatalogs,
): readonly CatalogEntry[] {
  if (from === 'agent-dispositions') return makeNamesUnique(dispositions);
  if (from === 'system-dispositions') {
    return dispositions
      .filter((item) => isSystemDisposition(item) && (!options || item.id === options))
      .map(addDescription);
  }
  const rule = statusRules[from];
  if (!rule) throw new Error(`[listEntries]: unknown source ${from}`);
  const { systemPresence, isSystem, isDeleted = false } = rule;
  return statuses.filter(
    (status) =>
      status.systemPresence === systemPresence &&
      status.isDeleted === isDeleted &&
      (isSystem === undefined || status.isSystem === isSystem),
  );
}
