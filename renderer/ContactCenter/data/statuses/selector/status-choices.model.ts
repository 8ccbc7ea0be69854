import {
  isSelectable,
  isSelectableAny,
  isSelectableOnlyOnCall,
  type MainStatus,
} from '../main-status.model';

/** The groups of statuses in the menu, from top to bottom. */
const groups = ['system on-call', 'custom on-call', 'not selectable', 'selectable'] as const;

const isOnCall = ({ systemPresence }: MainStatus): boolean => systemPresence === 'onCall';

/**
 * Returns the statuses that a user can choose from. `active` is the user's current status. On-call
 * statuses are only offered during a call, and only if there are several.
 */
export function findStatusChoices(
  statuses: readonly MainStatus[],
  active: MainStatus,
): MainStatus[] {
  const isActive = (status: MainStatus) => status.id === active.id;
  const hasSeveralOnCallStatuses = statuses.filter(isOnCall).length > 1;
  const areOnCallStatusesOffered = isOnCall(active) && hasSeveralOnCallStatuses;
  const isOffered = (status: MainStatus): boolean => {
    if (isActive(status)) return true;
    if (isOnCall(status)) return areOnCallStatusesOffered && isSelectableOnlyOnCall(status);
    return isSelectable(status);
  };
  const getGroup = (status: MainStatus): (typeof groups)[number] => {
    if (isOnCall(status)) return status.isSystem ? 'system on-call' : 'custom on-call';
    return isSelectableAny(status) ? 'selectable' : 'not selectable';
  };
  const comparePositions = (a: MainStatus, b: MainStatus): number =>
    groups.indexOf(getGroup(a)) - groups.indexOf(getGroup(b)) ||
    (a.orderIndex ?? 0) - (b.orderIndex ?? 0);
  return statuses.filter(isOffered).sort(comparePositions);
}
