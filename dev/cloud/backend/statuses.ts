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
import { type Status, type Statuses } from '../scenario/statuses.ts';
import { offer, type Service } from '../service.ts';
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

const toCatalog = ({ updatedAt, catalog }: Statuses, withDeleted: boolean) => ({
  updated: updatedAt.toISOString(),
  statuses: catalog
    .filter(({ isDeleted }) => withDeleted || !isDeleted)
    .map(({ presence, isSystem, isDeleted, ...status }) => ({
      ...status,
      systemPresence: presence,
      flags: isSystem ? 'system' : isDeleted ? 'deleted' : 'custom',
    })),
});

const toStatus = ({
  systemPresence,
  description = '',
  orderIndex = 0,
  ...status
}: Shaped<typeof statusBody>): Status => ({
  ...status,
  description,
  orderIndex,
  presence: systemPresence,
});

/** The catalog of statuses, and the one that each user is in. */
export function offerStatuses(service: Service): void {
  const { scenario } = service;

  offer(service, 'GET', `${base}/StatusesConfig`, (request) => {
    const { withDeleted = false } = readQuery(request, { withDeleted: optional(flagText) });
    return json(toCatalog(scenario.statuses, withDeleted));
  });

  offer(service, 'PUT', `${base}/StatusesConfig`, (request) => {
    const { add, replace, delete: removed } = readBody(request, diff);
    const { statuses, events } = scenario;
    const isFixed = (id: string) =>
      statuses.catalog.some((status) => status.id === id && status.isSystem);
    if (removed.some(isFixed) || add.some(({ isSystem }) => isSystem)) {
      throw new Refusal(400, { message: 'System statuses can be neither added nor deleted' });
    }
    const replaced = new Map(replace.map((status) => [status.id, toStatus(status)]));
    statuses.catalog = [
      ...statuses.catalog.map((status) => ({
        ...(replaced.get(status.id) ?? status),
        ...(removed.includes(status.id) && { isDeleted: true }),
      })),
      ...add.map(toStatus),
    ].sort((a, b) => a.orderIndex - b.orderIndex);
    statuses.updatedAt = new Date();
    events.emit('statusCatalog');
    return json({ operationStatus: 'upd', statuses: { result: toCatalog(statuses, true) } });
  });

  offer(service, 'PUT', `${base}/main/:guid`, (request) => {
    const guid = request.params['guid'] ?? '';
    const { status } = readBody(request, record({ status: text }));
    const { catalog, active } = scenario.statuses;
    if (
      !scenario.users.has(guid) ||
      !catalog.some(({ id, isDeleted }) => id === status && !isDeleted)
    ) {
      throw new Refusal(400, { message: 'There is no such user or status' });
    }
    const changedAt = new Date();
    active.set(guid, { statusId: status, changedAt, innerPresence: null });
    scenario.events.emit('statuses', [guid]);
    return json({ id: status, lastChange: changedAt.toISOString() });
  });
}
