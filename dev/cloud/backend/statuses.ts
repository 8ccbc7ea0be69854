/*
 * Serves the catalog of statuses and lets clients edit it or set a user's status. An edit arrives
 * as a diff of added, replaced and deleted statuses, from which a new catalog is built and stored.
 * Users whose status can no longer be chosen are then moved to another one. Deleted statuses stay
 * in the catalog with a flag, so the answers can include or omit them.
 */
import { randomUUID } from 'node:crypto';
import { json, Refusal } from '../http/router.ts';
import {
  flag,
  flagText,
  listOf,
  number,
  oneOf,
  optional,
  readBody,
  readQuery,
  record,
  type Shaped,
  text,
} from '../http/shape.ts';
import { changeStatus, moveUsersOutOfStatuses } from '../scenario/status-changes.ts';
import { isChoosable, type Status, type Statuses } from '../scenario/statuses.ts';
import { addRoute, type Service } from '../service.ts';
import { endpoints } from './endpoints.ts';

const base = endpoints.userStatusesUrl;

const statusBody = record({
  id: text,
  name: text,
  description: optional(text),
  systemPresence: oneOf('available', 'dnd', 'onCall', 'wrapUp', 'outboundCallsOnly', 'offline'),
  selectable: oneOf('automatic', 'selectable', 'notSelectable', 'selectableOnlyOnCall'),
  isSystem: flag,
  isDeleted: flag,
  orderIndex: optional(number),
});
const diff = record({ add: listOf(statusBody), replace: listOf(statusBody), delete: listOf(text) });

/**
 * Translates stored statuses for the client. The two booleans become one flag, and "system" takes
 * precedence over "deleted".
 */
const toCatalog = (
  { updatedAt, catalog }: Statuses,
  { withDeleted }: { withDeleted: boolean },
) => ({
  updated: updatedAt.toISOString(),
  statuses: catalog
    .filter(({ isDeleted }) => withDeleted || !isDeleted)
    .map(({ presence, isSystem, isDeleted, ...status }) => ({
      ...status,
      systemPresence: presence,
      flags: isSystem ? 'system' : isDeleted ? 'deleted' : 'custom',
    })),
});

type StatusBody = Shaped<typeof statusBody>;
/**
 * Reverses the renaming in `toCatalog`. The default index comes before the spread, so an index in
 * the body replaces it.
 */
const toStatus = (
  { systemPresence, description = '', ...status }: StatusBody,
  defaultOrderIndex: number,
): Status => ({
  orderIndex: defaultOrderIndex,
  ...status,
  description,
  presence: systemPresence,
});

/**
 * Builds a new array and leaves the given one as it is. Replacements whose id isn't in the catalog
 * have no effect. If a status is both replaced and deleted, it gets the new values and the deleted
 * flag.
 */
function changeCatalog(catalog: Status[], change: Shaped<typeof diff>): Status[] {
  const { add, replace, delete: deletedIds } = change;
  const replacements = new Map(replace.map((status) => [status.id, status]));
  const keptStatuses = catalog.map((status) => {
    const replacement = replacements.get(status.id);
    const changedStatus = replacement ? toStatus(replacement, status.orderIndex) : status;
    const isDeleted = deletedIds.includes(status.id);
    return isDeleted ? { ...changedStatus, isDeleted } : changedStatus;
  });
  // Deleted statuses count too. If the highest index is 7, two added statuses without an index of
  // their own get 8 and 9, which puts them at the end after sorting.
  const lastOrderIndex = Math.max(...catalog.map(({ orderIndex }) => orderIndex));
  // The new id comes after the spread, so it replaces the one that the client sent.
  const addedStatuses = add.map((status, index) => ({
    ...toStatus(status, lastOrderIndex + 1 + index),
    id: randomUUID(),
  }));
  return [...keptStatuses, ...addedStatuses].sort((a, b) => a.orderIndex - b.orderIndex);
}

/** Handles requests for the list of statuses and for each user's current status. */
export function addStatusRoutes(service: Service): void {
  const { scenario } = service;

  addRoute(service, 'GET', `${base}/StatusesConfig`, (request) => {
    const { withDeleted = false } = readQuery(request, { withDeleted: optional(flagText) });
    return json(toCatalog(scenario.statuses, { withDeleted }));
  });

  addRoute(service, 'PUT', `${base}/StatusesConfig`, (request) => {
    const change = readBody(request, diff);
    const { statuses, events } = scenario;
    // Deletions contain just ids, so the stored catalog has to tell whether they belong to system
    // statuses.
    const isSystemStatus = (id: string) =>
      statuses.catalog.some((status) => status.id === id && status.isSystem);
    if (change.delete.some(isSystemStatus) || change.add.some(({ isSystem }) => isSystem)) {
      throw new Refusal(400, { message: 'System statuses can be neither added nor deleted' });
    }
    // Must be collected before the catalog is replaced, since it's compared with the new catalog
    // below.
    const choosableIdsBefore = new Set(statuses.catalog.filter(isChoosable).map(({ id }) => id));
    statuses.catalog = changeCatalog(statuses.catalog, change);
    statuses.updatedAt = new Date();
    events.emit('statusCatalog');
    // Finds statuses that this change has deleted or made unchoosable. Those that users couldn't
    // choose before are left out, so users in them aren't moved.
    const hiddenStatuses = statuses.catalog.filter(
      (status) => choosableIdsBefore.has(status.id) && !isChoosable(status),
    );
    // The new catalog is already stored at this point. If a user can't be moved, the edit still
    // stands and just the reported status differs.
    const areAllUsersMoved = moveUsersOutOfStatuses(scenario, hiddenStatuses);
    const operationStatus = areAllUsersMoved ? 'upd' : 'cantFindNextStatusToTransferError';
    return json({
      operationStatus,
      statuses: { result: toCatalog(statuses, { withDeleted: true }) },
    });
  });

  addRoute(service, 'PUT', `${base}/main/:guid`, (request) => {
    const guid = request.params['guid'] ?? '';
    const { status } = readBody(request, record({ status: text }));
    const active = changeStatus(scenario, guid, status);
    if (!active) throw new Refusal(400, { message: 'There is no such user or status' });
    return json({ id: status, lastChange: active.changedAt.toISOString() });
  });
}
