import {
  InnerPresence,
  isKnownSelectable,
  isSelectableAny,
  type MainStatus,
  type StatusSelectable,
} from '@data/statuses/main-status.model';

/**
 * The statuses that the user is editing, in the order of the rows. The functions in this file
 * return a new draft instead of changing the old one.
 */
export type StatusesDraft = {
  systemStatuses: readonly MainStatus[];
  customStatuses: readonly MainStatus[];
};

export const MAX_CUSTOM_STATUSES_COUNT = 15;
/** In characters, not counting leading and trailing spaces. */
export const MIN_STATUS_NAME_LENGTH = 3;
export const MAX_STATUS_NAME_LENGTH = 30;

const presenceOrder = Object.values(InnerPresence);
const placeOf = ({ systemPresence }: MainStatus): number => presenceOrder.indexOf(systemPresence);

export const createDraft = (catalog: readonly MainStatus[]): StatusesDraft => ({
  systemStatuses: catalog
    .filter(({ isSystem }) => isSystem)
    .sort((a, b) => placeOf(a) - placeOf(b)),
  customStatuses: catalog
    .filter(({ isSystem }) => !isSystem)
    .sort((a, b) => (a.orderIndex ?? 0) - (b.orderIndex ?? 0)),
});

export const listStatuses = ({ systemStatuses, customStatuses }: StatusesDraft): MainStatus[] => [
  ...systemStatuses,
  ...customStatuses,
];

/** True if the backend sets the status, or if agents can select the status only during a call. */
export const isAutomaticStatus = ({ selectable, systemPresence }: MainStatus): boolean =>
  selectable === 'automatic' || systemPresence === 'onCall';

const normalize = (name: string): string => name.trim().toLowerCase();

/**
 * Whether another status already has this name. Ignores case, and spaces at the start and end.
 * `renamedId` is the id of the status that is being renamed.
 */
export const isNameTaken = (draft: StatusesDraft, name: string, renamedId?: string): boolean =>
  listStatuses(draft).some(
    (status) => status.id !== renamedId && normalize(status.name) === normalize(name),
  );

/** Whether another visible status has the same presence, such as "Available". */
export const hasVisibleAlternative = (
  draft: StatusesDraft,
  { id, systemPresence }: MainStatus,
): boolean =>
  listStatuses(draft).some(
    (status) =>
      status.id !== id && status.systemPresence === systemPresence && isSelectableAny(status),
  );

const updateStatus = (
  { systemStatuses, customStatuses }: StatusesDraft,
  id: string,
  changes: Partial<MainStatus>,
): StatusesDraft => {
  const update = (status: MainStatus) => (status.id === id ? { ...status, ...changes } : status);
  return {
    systemStatuses: systemStatuses.map(update),
    customStatuses: customStatuses.map(update),
  };
};

const selectableFor = (presence: InnerPresence): StatusSelectable =>
  presence === 'onCall' ? 'selectableOnlyOnCall' : 'selectable';

export const renameStatus = (draft: StatusesDraft, id: string, name: string): StatusesDraft =>
  updateStatus(draft, id, { name: name.trim() });

export const changeVisibility = (
  draft: StatusesDraft,
  { id, systemPresence }: MainStatus,
  isVisible: boolean,
): StatusesDraft =>
  updateStatus(draft, id, {
    selectable: isVisible ? selectableFor(systemPresence) : 'notSelectable',
  });

export const changePresence = (
  draft: StatusesDraft,
  { id, selectable }: MainStatus,
  systemPresence: InnerPresence,
): StatusesDraft =>
  updateStatus(draft, id, {
    systemPresence,
    selectable: selectable === 'notSelectable' ? selectable : selectableFor(systemPresence),
  });

/** Adds a custom status with a temporary id, which the backend replaces when the draft is saved. */
export function addStatus(draft: StatusesDraft, name: string): StatusesDraft {
  const takenIds = new Set(draft.customStatuses.map(({ id }) => id));
  let freeId = 1;
  while (takenIds.has(String(freeId))) freeId++;
  const status: MainStatus = {
    id: String(freeId),
    name: name.trim(),
    systemPresence: 'available',
    selectable: 'selectable',
    isSystem: false,
    isDeleted: false,
  };
  return { ...draft, customStatuses: [...draft.customStatuses, status] };
}

export const deleteStatus = (draft: StatusesDraft, id: string): StatusesDraft => ({
  ...draft,
  customStatuses: draft.customStatuses.filter((status) => status.id !== id),
});

export function moveStatus(
  draft: StatusesDraft,
  fromIndex: number,
  toIndex: number,
): StatusesDraft {
  const reorderedStatuses = [...draft.customStatuses];
  const movedStatuses = reorderedStatuses.splice(fromIndex, 1);
  reorderedStatuses.splice(toIndex, 0, ...movedStatuses);
  const firstOrderIndex = draft.systemStatuses.length + 1;
  return {
    ...draft,
    customStatuses: reorderedStatuses.map((status, index) => ({
      ...status,
      orderIndex: firstOrderIndex + index,
    })),
  };
}

const isMissingIn =
  (statuses: readonly MainStatus[]) =>
  ({ id }: MainStatus): boolean =>
    !statuses.some((status) => status.id === id);

export const isCustomStatusAdded = (savedDraft: StatusesDraft, draft: StatusesDraft): boolean =>
  draft.customStatuses.some(isMissingIn(savedDraft.customStatuses));

/**
 * Whether the user has deleted a saved custom status. If so, saving needs a confirmation, because
 * agents who have this status are moved to another status.
 */
export const isCustomStatusDeleted = (savedDraft: StatusesDraft, draft: StatusesDraft): boolean =>
  savedDraft.customStatuses.filter(isKnownSelectable).some(isMissingIn(draft.customStatuses));
