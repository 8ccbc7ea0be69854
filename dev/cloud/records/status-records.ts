/*
 * Converts statuses to the compact records of status events: the catalog, and the active status of
 * given users. Both use `toShortId`, so an agent's `s` matches the `id` of a catalog entry.
 * Enumerated values are sent as list positions, so reordering `presences` or `selectables` changes
 * what the numbers mean.
 */
import { type Scenario } from '../scenario/scenario.ts';
import { presences, type Selectable, type Status } from '../scenario/statuses.ts';

const selectables: Selectable[] = [
  'automatic',
  'selectable',
  'notSelectable',
  'selectableOnlyOnCall',
];

/** Shortens the id of a system status to one digit. All other ids only lose their dashes. */
const toShortId = (id: string): string => {
  const digits = id.replaceAll('-', '');
  return /^0{31}\d$/.test(digits) ? digits.slice(-1) : digits;
};

/**
 * The two values add up, so a deleted system status gives 3.
 */
const flagsOf = ({ isSystem, isDeleted }: Status): number =>
  (isSystem ? 2 : 0) + (isDeleted ? 1 : 0);

export const toCatalogEvent = ({ statuses }: Scenario) => ({
  upd: statuses.updatedAt.toISOString(),
  st: statuses.catalog.map((status) => ({
    id: toShortId(status.id),
    n: status.name,
    p: presences.indexOf(status.presence),
    f: flagsOf(status),
    se: selectables.indexOf(status.selectable) + 1,
    o: status.orderIndex,
  })),
});

export const toStatusBatch = ({ statuses }: Scenario, userGuids: Iterable<string>) => ({
  agents: [...userGuids].flatMap((guid) => {
    const active = statuses.active.get(guid);
    // Users without an active status are left out of the batch.
    if (!active) return [];
    const { statusId, changedAt, innerPresence } = active;
    // If the catalog lacks the status, the presence is undefined and `c` becomes 1.
    const presence = statuses.catalog.find(({ id }) => id === statusId)?.presence;
    return {
      id: guid.replaceAll('-', ''),
      s: toShortId(statusId),
      lc: changedAt.toISOString(),
      ...(innerPresence && { p: presences.indexOf(innerPresence) }),
      c: presence === 'available' ? 0 : 1,
    };
  }),
});
