/*
 * Selects the dispositions or statuses that a column definition expands into. `listCatalogEntries`
 * chooses the path by source: agent dispositions get unique names, system dispositions get
 * descriptions, and the remaining sources are looked up in `statusRules`. Entries keep the order
 * of the catalogs, and the catalogs themselves aren't changed.
 */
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

/** The dispositions and statuses that can have their own columns in reports. */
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
function listAgentDispositions(dispositions: readonly Disposition[]): Disposition[] {
  // System names are reserved first, so a clash renames the agent disposition. With a system "No
  // answer" and two agent ones, the agent dispositions become "No answer (1)" and "No answer (2)".
  const takenNames = new Set(dispositions.filter(isSystemDisposition).map(({ name }) => name));
  const agentDispositions: Disposition[] = [];
  for (const disposition of dispositions.filter(isAgentDisposition)) {
    const uniqueName = makeUnique(disposition.name, (name) => !takenNames.has(name));
    // Must happen before the next iteration, otherwise two agent dispositions with the same name
    // would both keep it.
    takenNames.add(uniqueName);
    agentDispositions.push({ ...disposition, name: uniqueName });
  }
  return agentDispositions;
}

/** Appends " (1)", " (2)" and so on to a name that is already taken. */
export function makeUnique(name: string, isFree: (name: string) => boolean): string {
  if (isFree(name)) return name;
  // The loop has no upper limit, so `isFree` must accept some number eventually. Each attempt
  // starts from the original name, which gives "Sale (2)" and not "Sale (1) (2)".
  for (let number = 1; ; number += 1) {
    const numberedName = `${name} (${number})`;
    if (isFree(numberedName)) return numberedName;
  }
}

const addDescription = (disposition: Disposition): CatalogEntry => {
  const description = systemDispositionDescriptions[disposition.id as SystemDispositionId];
  // The later spreads win: a specific description overrides the shared tooltip fields, and both
  // override the disposition's own fields. An id without a description gives a plain copy.
  return description
    ? { ...disposition, ...systemDispositionTooltip, ...description }
    : { ...disposition };
};

type StatusRule = Pick<MainStatus, 'systemPresence'> &
  Partial<Pick<MainStatus, 'isSystem' | 'isDeleted'>>;

/**
 * The key type makes a new status source without a rule a compile error. The former-status rules
 * leave out `isSystem`, so they match system and custom statuses alike.
 */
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

/**
 * `isDeleted` defaults to false, so a deleted status matches only the former-status rules.
 */
const matchesRule = (
  status: MainStatus,
  { systemPresence, isSystem, isDeleted = false }: StatusRule,
): boolean =>
  status.systemPresence === systemPresence &&
  status.isDeleted === isDeleted &&
  (isSystem === undefined || status.isSystem === isSystem);

/** Returns the dispositions or statuses that get their own column. */
export function listCatalogEntries(
  { from: source, options: onlyDispositionId }: { from: ReportColumnSource; options?: string },
  { dispositions, statuses }: ReportCatalogs,
): readonly CatalogEntry[] {
  if (source === 'agent-dispositions') return listAgentDispositions(dispositions);
  if (source === 'system-dispositions') {
    const systemDispositions = dispositions.filter(isSystemDisposition);
    const shownDispositions = onlyDispositionId
      ? systemDispositions.filter(({ id }) => id === onlyDispositionId)
      : systemDispositions;
    return shownDispositions.map(addDescription);
  }
  const statusRule = statusRules[source];
  // The definitions are loaded at run time, so the source can be a value that the type doesn't
  // allow.
  if (!statusRule) throw new Error(`[listCatalogEntries]: unknown source ${source}`);
  return statuses.filter((status) => matchesRule(status, statusRule));
}
