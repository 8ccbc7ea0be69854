/*
 * Tests the draft functions and the row settings together, on one small set of statuses. Each
 * function returns a changed draft, so the tests chain calls and use `saved` both as the starting
 * point and as the state to compare with. Statuses are looked up by name in the newest draft
 * before each step. The table at the end checks which actions a row allows in each situation.
 */
import type { InnerPresence, MainStatus } from '@data/statuses/main-status.model';
import { getStatusSettings } from './status-row-settings.model';
import {
  addStatus,
  changePresence,
  createDraft,
  deleteStatus,
  isCustomStatusAdded,
  isCustomStatusDeleted,
  isNameTaken,
  listStatuses,
  moveStatus,
  renameStatus,
  changeVisibility,
  type StatusesDraft,
} from './statuses-draft.model';

/**
 * The id is built from the name, which is why tests can refer to "id-Lunch" directly. The extra
 * fields come last and override the defaults.
 */
const createStatus = (
  name: string,
  systemPresence: InnerPresence,
  fields: Partial<MainStatus> = {},
): MainStatus => ({
  id: `id-${name}`,
  name,
  systemPresence,
  selectable: 'selectable',
  isSystem: false,
  isDeleted: false,
  ...fields,
});
const system = { isSystem: true };
/**
 * Listed in neither presence order nor `orderIndex` order, so the sorting test can't pass just by
 * keeping the input order.
 */
const saved = createDraft([
  createStatus('Showroom', 'available', { orderIndex: 9 }),
  createStatus('Wrap Up', 'wrapUp', { ...system, selectable: 'automatic' }),
  createStatus('On a call', 'onCall', { ...system, selectable: 'selectableOnlyOnCall' }),
  createStatus('Do not disturb', 'dnd', system),
  createStatus('Lunch', 'dnd', { orderIndex: 8 }),
  createStatus('Available', 'available', system),
]);
const namesOf = (draft: StatusesDraft) => listStatuses(draft).map(({ name }) => name);
/**
 * Throws if the name is missing, so that a mistake in a test fails with a clear message.
 */
const find = (draft: StatusesDraft, name: string): MainStatus => {
  const status = listStatuses(draft).find((candidate) => candidate.name === name);
  if (!status) throw new Error(`There is no ${name}`);
  return status;
};

it('sorts system statuses by presence, and custom statuses in the order that the user has chosen', () => {
  const order = ['Available', 'Do not disturb', 'On a call', 'Wrap Up', 'Lunch', 'Showroom'];
  expect(namesOf(saved)).toEqual(order);
  // Moves Showroom from position 1 to position 0 of the custom statuses. The old indexes 9 and 8
  // aren't swapped: both statuses are renumbered in their new order, as 5 and 6.
  const moved = moveStatus(saved, 1, 0);
  expect(moved.customStatuses.map(({ name, orderIndex }) => [name, orderIndex])).toEqual([
    ['Showroom', 5],
    ['Lunch', 6],
  ]);
});

it('gives each new status a unique id, even after another new status was deleted', () => {
  const draft = addStatus(addStatus(saved, ' Demo '), 'Meeting');
  // Deleting the older of two new statuses is the risky case. An id based on the number of new
  // statuses would give Training the one that Meeting already has.
  const changed = addStatus(deleteStatus(draft, find(draft, 'Demo').id), 'Training');
  expect(namesOf(changed).slice(-2)).toEqual(['Meeting', 'Training']);
  expect(new Set(listStatuses(changed).map(({ id }) => id)).size).toBe(namesOf(changed).length);
  // Demo was never in `saved`, so removing it doesn't count as a deletion. Deleting Lunch, checked
  // below, does.
  expect([isCustomStatusAdded(saved, changed), isCustomStatusDeleted(saved, changed)]).toEqual([
    true,
    false,
  ]);
  expect(isCustomStatusDeleted(saved, deleteStatus(saved, 'id-Lunch'))).toBe(true);
});

it('finds a taken name regardless of case and spaces, but ignores the status that is being renamed', () => {
  expect(isNameTaken(saved, ' lunch')).toBe(true);
  // Passing the status's own id makes its current name available to it.
  expect(isNameTaken(saved, 'LUNCH', 'id-Lunch')).toBe(false);
  expect(isNameTaken(renameStatus(saved, 'id-Lunch', 'Break '), 'break')).toBe(true);
});

it('makes on-call statuses selectable only during calls, and keeps hidden statuses hidden', () => {
  const draft = addStatus(saved, 'Demo');
  const onCall = changePresence(draft, find(draft, 'Demo'), 'onCall');
  expect(find(onCall, 'Demo').selectable).toBe('selectableOnlyOnCall');
  // Hiding must survive the change of presence that follows. Only switching the status on again
  // makes it selectable, and then in the way that suits its new presence: "selectable" for dnd,
  // not "selectableOnlyOnCall".
  const hidden = changeVisibility(onCall, find(onCall, 'Demo'), false);
  const moved = changePresence(hidden, find(hidden, 'Demo'), 'dnd');
  expect(find(moved, 'Demo').selectable).toBe('notSelectable');
  expect(find(changeVisibility(moved, find(moved, 'Demo'), true), 'Demo').selectable).toBe(
    'selectable',
  );
});

/** Lists what the user can do in the row of a status, for example "rename hide". */
function listAllowed(draft: StatusesDraft, name: string, mayEdit = true): string {
  const status = find(draft, name);
  // Compares with `saved` and not with the given draft, so Demo counts as new and Lunch as saved.
  const isSaved = saved.customStatuses.some(({ id }) => id === status.id);
  const settings = getStatusSettings(status, draft, { mayEdit, isSaved });
  // The order of these keys sets the order of the words in the expected strings.
  const parts = {
    drag: settings.drag.allow,
    rename: settings.edit.allow && !settings.input.readonly,
    delete: !settings.delete.disabled,
    hide: !settings.check?.disabled,
    presence: !settings.selector.disabled,
  };
  return Object.entries(parts)
    .flatMap(([part, isAllowed]) => (isAllowed ? part : []))
    .join(' ');
}

const withNew = addStatus(saved, 'Demo');
/**
 * Looks up each status in the draft left by the previous step, so the changes add up.
 */
const hide = (draft: StatusesDraft, ...names: string[]) =>
  names.reduce((changed, name) => changeVisibility(changed, find(changed, name), false), draft);
/**
 * Demo is now the only visible status with the presence "available", so it can't be hidden,
 * deleted or given another presence.
 */
const lastVisible = hide(withNew, 'Available', 'Showroom');
/**
 * Starts from `saved`, which has no Demo, so no visible status with the presence "available"
 * remains. Here "hide" in the expected result means that the switch works, and it would make
 * Available visible again.
 */
const allHidden = hide(saved, 'Available', 'Showroom');

it.each<[string, StatusesDraft, string, string]>([
  ['a system status', saved, 'Available', 'rename hide'],
  ['a status that the system sets', saved, 'On a call', ''],
  ['a saved custom status', saved, 'Lunch', 'drag rename delete hide'],
  ['a new custom status', withNew, 'Demo', 'drag rename delete hide presence'],
  ['the last visible status of its presence', lastVisible, 'Demo', 'drag rename'],
  [
    'a hidden status whose presence has a visible status',
    lastVisible,
    'Showroom',
    'drag rename delete hide',
  ],
  ['a hidden status whose presence has no visible status', allHidden, 'Available', 'rename hide'],
])('allows the right changes of %s', (_, draft, name, expected) => {
  const allowed = listAllowed(draft, name);
  // The row component shows no switch for a system status that is set automatically. Its switch
  // setting has no effect, so "hide" is removed before comparing.
  const isSwitchShown = name !== 'On a call';
  expect(isSwitchShown ? allowed : allowed.replace('hide', '')).toBe(expected);
  // Without permission, no action may remain, whatever the status.
  expect(listAllowed(draft, name, false)).toBe('');
});
