/*
 * Checks which statuses the menu offers and in which order, for different active statuses. Each
 * case gives a list, the name of the active status and the expected names from top to bottom.
 */
import type { MainStatus } from '../main-status.model';
import { findStatusChoices } from './status-choices.model';

/**
 * The name doubles as the id, so it must be unique within a list. `fields` comes last and
 * overrides the defaults.
 */
const createStatus = (name: string, fields: Partial<MainStatus>): MainStatus => ({
  id: name,
  name,
  systemPresence: 'available',
  selectable: 'selectable',
  isSystem: false,
  isDeleted: false,
  ...fields,
});
const onCall = { systemPresence: 'onCall', selectable: 'selectableOnlyOnCall' } as const;
const isSystem = true;
/**
 * The list is out of order on purpose. 'Do not disturb' has no order index and counts as 0, so it
 * comes before 'Available' with 1 and 'Training' with 8.
 */
const catalog = [
  createStatus('Training', { orderIndex: 8 }),
  createStatus('Available', { isSystem, orderIndex: 1 }),
  createStatus('On a call', { isSystem, ...onCall, orderIndex: 3 }),
  createStatus('Offline', { isSystem, systemPresence: 'offline', selectable: 'automatic' }),
  createStatus('Hidden', { selectable: 'notSelectable', orderIndex: 9 }),
  createStatus('Do not disturb', { isSystem, systemPresence: 'dnd' }),
];
/**
 * 'Demo' has the lower index but stands later in the input, so the result shows that sorting took
 * place. 'On a call' has index 3 and still precedes both, because system on-call statuses form the
 * first group.
 */
const [meeting, demo] = [
  createStatus('Meeting', { ...onCall, orderIndex: 2 }),
  createStatus('Demo', { ...onCall, orderIndex: 1 }),
];
/**
 * Has an on-call presence but cannot be selected, so it must be missing even during a call.
 */
const hidden = createStatus('Secret', { ...onCall, selectable: 'notSelectable' });
const usual = ['Do not disturb', 'Available', 'Training'];

it.each<[string, MainStatus[], string, string[]]>([
  ['offers no on-call status before a call', [...catalog, meeting, demo], 'Available', usual],
  [
    'offers no other on-call status during a call if there is only one',
    catalog,
    'On a call',
    ['On a call', ...usual],
  ],
  [
    'offers the on-call statuses during a call',
    [...catalog, meeting, hidden, demo],
    'Meeting',
    ['On a call', 'Demo', 'Meeting', ...usual],
  ],
  ['starts with the active status if it is automatic', catalog, 'Offline', ['Offline', ...usual]],
  ['starts with the active status if it is hidden', catalog, 'Hidden', ['Hidden', ...usual]],
])('%s', (_, statuses, activeName, expected) => {
  const active = statuses.find(({ name }) => name === activeName);
  // If the name is not in the list, `choices` is undefined and the comparison below fails.
  const choices = active && findStatusChoices(statuses, active);
  expect(choices?.map(({ name }) => name)).toEqual(expected);
});
