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
import { changeStatus, moveOutOfStatuses } from '../scenario/status-changes.ts';
import { isChoosable, type Status, type Statuses } from '../scenario/statuses.ts';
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

type StatusBody = Shaped<typeof statusBody>;
const toStatus = (
  { systemPresence, description = '', ...status }: StatusBody,
  place: number,
): Status => ({
  orderIndex: place,
  ...status,
  description,
  presence: systemPresence,
});

/** Handles the requests for the list of statuses and for the status of each user. */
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
    const replaced = new Map(replace.map((status) => [status.id, status]));
    const previousStatuses = new Map(statuses.catalog.map((status) => [status.id, status]));
    const end = Math.max(...statuses.catalog.map(({ orderIndex }) => orderIndex)) + 1;
    statuses.catalog = [
      ...statuses.catalog.map((status) => {
        const change = replaced.get(status.id);
        const current = change ? toStatus(change, status.orderIndex) : status;
        return removed.includes(status.id) ? { ...current, isDeleted: true } : current;
      }),
      ...add.map((status, index) => ({ ...toStatus(status, end + index), id: randomUUID() })),
    ].sort((a, b) => a.orderIndex - b.orderIndex);
    statuses.updatedAt = new Date();
    events.emit('statusCatalog');
    const hiddenStatuses = statuses.catalog.filter((status) => {
      const former = previousStatuses.get(status.id);
      return former && isChoosable(former) && !isChoosable(status);
    });
    const operationStatus = moveOutOfStatuses(scenario, hiddenStatuses)
      ? 'upd'
      : 'cantFindNextStatusToTransferError';
    return json({ operationStatus, statuses: { result: toCatalog(statuses, true) } });
  });

  offer(service, 'PUT', `${base}/main/:guid`, (request) => {
    const guid = request.params['guid'] ?? '';
    const { status } = readBody(request, record({ status: text }));
    const active = changeStatus(scenario, guid, status);
    if (!active) throw new Refusal(400, { message: 'There is no such user or status' });
    return json({ id: status, lastChange: active.changedAt.toISOString() });
  });
}
