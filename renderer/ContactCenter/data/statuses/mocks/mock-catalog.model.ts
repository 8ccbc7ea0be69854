/*
 * Builds the starting catalog of the status mocks and invents further custom statuses for later
 * edits. Fixed statuses get ids derived from numbers, so they are the same on every start, while
 * an invented status gets a random id unless the caller passes one. Both kinds of custom status
 * come from the same factory, and the invented ones then override part of its result.
 */
import { guidFromNumber, randomGuid } from '@core/utils/guid-utils.model';
import { getRandomInt } from '@core/utils/number-utils.model';
import {
  type InnerPresence,
  InnerPresenceLabels,
  type MainStatus,
  type StatusSelectable,
} from '../main-status.model';

/**
 * System statuses have no `orderIndex`, so code that sorts them has to supply a default.
 */
const createSystemStatus = (
  number: number,
  name: string,
  systemPresence: InnerPresence,
  selectable: StatusSelectable,
  description: string,
): MainStatus => ({
  id: guidFromNumber(number),
  name,
  description,
  systemPresence,
  selectable,
  isSystem: true,
  isDeleted: false,
});

/**
 * Ids start at 1000 to stay clear of the system statuses, which use 1 to 6. An `orderIndex` of 3
 * gives the id made from 1003, so two catalog entries with the same index would share an id.
 */
const createCustomStatus = (
  name: string,
  orderIndex: number,
  systemPresence: InnerPresence,
): MainStatus => ({
  id: guidFromNumber(1000 + orderIndex),
  name,
  systemPresence,
  selectable: 'selectable',
  isSystem: false,
  isDeleted: false,
  orderIndex,
});

const customNames = [
  'Lead',
  'Break',
  'Training',
  'Bathroom',
  'Waiting',
  'AFK',
  'Ready',
  'Offline Consultaion',
  'Tech Support',
  'On vacation',
];

/**
 * Custom statuses alternate by position: index 0 is available, index 1 is dnd, and so on. The
 * names take the indexes 0 to 9, so the deleted entry uses 10. When adding a name, move that entry
 * to the next free index, or their ids will collide.
 */
export const mockCatalog: readonly MainStatus[] = [
  createSystemStatus(
    1,
    'Available',
    'available',
    'selectable',
    'Displays the time an employee is ready to take calls, considering only the standard Available time without including custom statuses',
  ),
  createSystemStatus(
    2,
    'Do not disturb',
    'dnd',
    'selectable',
    'Displays the time an employee is unavailable for calls, considering only the standard DND time without including custom statuses',
  ),
  createSystemStatus(
    3,
    'On a call',
    'onCall',
    'selectableOnlyOnCall',
    'Reflects the time an employee spends engaged in a conversation',
  ),
  createSystemStatus(
    4,
    'Wrap Up',
    'wrapUp',
    'automatic',
    'Refers to the time an employee spends on after-call work',
  ),
  createSystemStatus(
    5,
    'Outbound calls only',
    'outboundCallsOnly',
    'automatic',
    'The time when an employee`s call-receiving devices are turned off. In this state, an employee can only make outgoing calls',
  ),
  createSystemStatus(
    6,
    'Offline',
    'offline',
    'automatic',
    'Indicates the total time an employee is not logged into either the desktop application or the web console',
  ),
  ...customNames.map((name, index) =>
    createCustomStatus(name, index, index % 2 ? 'dnd' : 'available'),
  ),
  { ...createCustomStatus('On vacation (deleted)', 10, 'dnd'), isDeleted: true },
];

const customPresences = ['available', 'dnd', 'onCall'] as const;
/**
 * The fallback satisfies the type of an indexed read, which may be undefined, and covers an index
 * past the end.
 */
const randomPresence = () => customPresences[getRandomInt(0, customPresences.length)] ?? 'dnd';

/** Returns a random custom status. Pass the `id` of an existing status to replace that status. */
export function inventStatus(id = randomGuid()): MainStatus {
  const systemPresence = randomPresence();
  // An on-call presence is paired with the on-call-only kind, as in the system status for calls.
  // About one in five invented statuses is then made not selectable, whatever its presence.
  const selectable = systemPresence === 'onCall' ? 'selectableOnlyOnCall' : 'selectable';
  const name = `${InnerPresenceLabels[systemPresence]} ${getRandomInt(1, 1000)}`;
  // `id` and `selectable` must follow the spread. The factory derives its id from the random order
  // index, which could repeat an id that is already in the catalog.
  return {
    ...createCustomStatus(name, getRandomInt(0, 100), systemPresence),
    id,
    selectable: Math.random() < 0.2 ? 'notSelectable' : selectable,
  };
}
