import {
  isSelectable,
  isSelectableAny,
  isSelectableOnlyOnCall,
  type MainStatus,
} from '../main-status.model';

const isOnCall = ({ systemPresence }: MainStatus): boolean => systemPresence === 'onCall';

/**
 * Returns the statuses in the menu of a user who has the status `active`. On-call statuses are only
 * offered during a call, and only if there are several.
 */
export function findStatusChoices(
  statuses: readonly MainStatus[],
  active: MainStatus,
): MainStatus[] {
  const offersOnCall = isOnCall(active) && statuses.filter(isOnCall).length > 1;
  const isOffered = (status: MainStatus): boolean => {
    if (status.id === active.id) return true;
    return isOnCall(status) ? offersOnCall && isSelectableOnlyOnCall(status) : isSelectable(status);
  };
  const findGroup = (status: MainStatus): number => {
    if (isOnCall(status)) return status.isSystem ? 0 : 1;
    return status.id === active.id && !isSelectableAny(status) ? 2 : 3;
  };
  return statuses
    .filter(isOffered)
    .sort((a, b) => findGroup(a) - findGroup(b) || (a.orderIndex ?? 0) - (b.orderIndex ?? 0));
}
