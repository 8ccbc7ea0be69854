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

/** Sets a user's status to "Offline" until `restoreStatus` brings back the previous status. */
export function setOffline({ statuses, events }: Scenario, userGuid: string): void {
  const { active, beforeOffline, catalog } = statuses;
  const current = active.get(userGuid);
  const offline = statusIdOf('offline');
  if (!current || current.statusId === offline) return;
  const innerPresence = catalog.find(({ id }) => id === current.statusId)?.presence ?? null;
  beforeOffline.set(userGuid, current.statusId);
  active.set(userGuid, { statusId: offline, changedAt: new Date(), innerPresence });
  events.emit('statuses', [userGuid]);
}

/**
 * Restores the status that the user had before going offline. If that was "On a call" and the call
 * has ended since, the user gets the status from before the call.
 */
export function restoreStatus(scenario: Scenario, userGuid: string): void {
  const { statuses } = scenario;
  if (statuses.active.get(userGuid)?.statusId !== statusIdOf('offline')) return;
  const statusBeforeOffline = statuses.beforeOffline.get(userGuid);
  const hasCallEnded =
    statusBeforeOffline === statusIdOf('onCall') && !isOnCall(scenario, userGuid);
  const restoredStatus = hasCallEnded ? statuses.beforeCalls.get(userGuid) : statusBeforeOffline;
  const isRestored =
    restoredStatus !== undefined && changeStatus(scenario, userGuid, restoredStatus) !== null;
  if (!isRestored) changeStatus(scenario, userGuid, statusIdOf('available'));
}

/**
 * Moves users from hidden or deleted statuses to a status with the same meaning, such as
 * "available". Returns false if some users couldn't be moved.
 */
export function moveUsersOutOfStatuses(
  { statuses, events }: Scenario,
  hiddenStatuses: Status[],
): boolean {
  const findReplacementId = (hiddenStatus: Status): string | undefined =>
    statuses.catalog.find((status) => {
      const isOtherKind = status.isSystem !== hiddenStatus.isSystem;
      return isOtherKind && status.presence === hiddenStatus.presence && isChoosable(status);
    })?.id;
  const replacementIds = new Map(
    hiddenStatuses.map((status) => [status.id, findReplacementId(status)]),
  );
  const usersToMove = [...statuses.active].filter(([, { statusId }]) =>
    replacementIds.has(statusId),
  );
  const movedUserGuids: string[] = [];
  for (const [userGuid, { statusId }] of usersToMove) {
    const replacementId = replacementIds.get(statusId);
    if (replacementId === undefined) continue;
    const newStatus = { statusId: replacementId, changedAt: new Date(), innerPresence: null };
    statuses.active.set(userGuid, newStatus);
    movedUserGuids.push(userGuid);
  }
  for (const earlierStatuses of [statuses.beforeCalls, statuses.beforeOffline]) {
    for (const [userGuid, statusId] of earlierStatuses) {
      earlierStatuses.set(userGuid, replacementIds.get(statusId) ?? statusId);
    }
  }
  if (movedUserGuids.length > 0) events.emit('statuses', movedUserGuids);
  const areAllUsersMoved = movedUserGuids.length === usersToMove.length;
  return areAllUsersMoved;
}
