import { isOnCall } from './calls.ts';
import { type Scenario } from './scenario.ts';
import { type ActiveStatus, isChoosable, type Status, statusIdOf } from './statuses.ts';

/** Changes a user's status. Returns null if the user or the status doesn't exist. */
export function changeStatus(
  { users, statuses, events }: Scenario,
  userGuid: string,
  statusId: string,
): ActiveStatus | null {
  const isOffered = statuses.catalog.some(({ id, isDeleted }) => id === statusId && !isDeleted);
  if (!users.has(userGuid) || !isOffered) return null;
  const active: ActiveStatus = { statusId, changedAt: new Date(), innerPresence: null };
  statuses.active.set(userGuid, active);
  events.emit('statuses', [userGuid]);
  return active;
}

/** Called when a user's client has been disconnected for some seconds. */
export function goOffline({ statuses, events }: Scenario, userGuid: string): void {
  const { active, beforeOffline, catalog } = statuses;
  const current = active.get(userGuid);
  const offline = statusIdOf('offline');
  if (!current || current.statusId === offline) return;
  const innerPresence = catalog.find(({ id }) => id === current.statusId)?.presence ?? null;
  beforeOffline.set(userGuid, current.statusId);
  active.set(userGuid, { statusId: offline, changedAt: new Date(), innerPresence });
  events.emit('statuses', [userGuid]);
}

/** Restores the status from before the user went offline, unless it was "On a call" and the call has ended. */
export function restoreStatus(scenario: Scenario, userGuid: string): void {
  const { statuses } = scenario;
  if (statuses.active.get(userGuid)?.statusId !== statusIdOf('offline')) return;
  const former = statuses.beforeOffline.get(userGuid);
  const wasOnCall = former === statusIdOf('onCall') && !isOnCall(scenario, userGuid);
  const next = wasOnCall ? statuses.beforeCalls.get(userGuid) : former;
  const isBack = next !== undefined && changeStatus(scenario, userGuid, next);
  if (!isBack) changeStatus(scenario, userGuid, statusIdOf('available'));
}

/**
 * Moves users out of statuses that were hidden or deleted, to another status with the same presence: from a
 * custom status to the system's, and vice versa. Returns false if a user has no such status to move to.
 */
export function moveOutOfStatuses(
  { statuses, events }: Scenario,
  hiddenStatuses: Status[],
): boolean {
  const targets = new Map(
    hiddenStatuses.map(({ id, presence, isSystem }) => [
      id,
      statuses.catalog.find(
        (status) =>
          status.presence === presence && status.isSystem !== isSystem && isChoosable(status),
      )?.id,
    ]),
  );
  const usersToMove = [...statuses.active].filter(([, { statusId }]) => targets.has(statusId));
  const moved = usersToMove.flatMap(([guid, { statusId }]) => {
    const target = targets.get(statusId);
    if (target === undefined) return [];
    statuses.active.set(guid, { statusId: target, changedAt: new Date(), innerPresence: null });
    return guid;
  });
  for (const former of [statuses.beforeCalls, statuses.beforeOffline]) {
    for (const [guid, statusId] of former) former.set(guid, targets.get(statusId) ?? statusId);
  }
  if (moved.length > 0) events.emit('statuses', moved);
  return moved.length === usersToMove.length;
}
