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
  const isActive = (status: MainStatus) => status.id === active.id;
  const areOnCallStatusesOffered = isOnCall(active) && statuses.filter(isOnCall).length > 1;
  const isOffered = (status: MainStatus): boolean => {
    if (isActive(status)) return true;
    if (isOnCall(status)) return areOnCallStatusesOffered && isSelectableOnlyOnCall(status);
    return isSelectable(status);
  };
  const getGroupPosition = (status: MainStatus): number => {
    if (isOnCall(status)) return status.isSystem ? 0 : 1;
    const isOnlyShownAsActive = isActive(status) && !isSelectableAny(status);
    return isOnlyShownAsActive ? 2 : 3;
  };
  const comparePositions = (a: MainStatus, b: MainStatus): number =>
    getGroupPosition(a) - getGroupPosition(b) || (a.orderIndex ?? 0) - (b.orderIndex ?? 0);
  return statuses.filter(isOffered).sort(comparePositions);
}
