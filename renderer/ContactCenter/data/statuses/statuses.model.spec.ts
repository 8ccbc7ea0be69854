/*
 * Checks the offline tooltip and the decoding of statuses, where events and REST answers must give
 * identical results and invalid events must throw.
 */
import { type InnerPresence, type MainStatus, statusTitle } from './main-status.model';
import {
  decodeActiveStatusesEvent,
  decodeCatalogEvent,
  decodeRestStatus,
} from './status-records.model';

const offline: MainStatus = {
  id: '6',
  name: 'Offline',
  systemPresence: 'offline',
  selectable: 'automatic',
  isSystem: true,
  isDeleted: false,
};

it.each<[InnerPresence | undefined, string]>([
  [undefined, 'Offline'],
  ['dnd', 'Currently offline, but status is set to Do not disturb'],
  ['onCall', ''],
])('an offline user with the status %s has the tooltip "%s"', (innerPresence, title) => {
  expect(statusTitle(offline, innerPresence)).toBe(title);
});

it('a status from an event equals the same status from an answer', () => {
  // The event carries this id without dashes. Decoding must put them back and keep the mixed case,
  // or the two statuses would differ.
  const id = 'ABcd0000-0000-0000-0000-0000000000ef';
  const { statuses } = decodeCatalogEvent({
    upd: '',
    st: [
      { id: id.replaceAll('-', ''), n: 'Lunch', p: 1, f: 0, se: 2, o: 3 },
      { id: '6', n: 'Old', p: 5, f: 3, se: 9, o: 0 },
    ],
  });
  const answered = decodeRestStatus({
    flags: 'custom',
    orderIndex: 3,
    selectable: 'selectable',
    systemPresence: 'dnd',
    name: 'Lunch',
    id,
  });
  // Comparing JSON also checks the order of the keys, which `toEqual` would ignore.
  expect(JSON.stringify(statuses[0])).toBe(JSON.stringify(answered));
  // Flags 3 combine deleted (1) and system (2), and index 9 lies outside the list of selectables,
  // so it becomes 'undefined'.
  expect(statuses[1]).toMatchObject({
    id: '00000000-0000-0000-0000-000000000006',
    isSystem: true,
    isDeleted: true,
    selectable: 'undefined',
  });
});

it('throws for an event with an unknown presence or an invalid id', () => {
  const agent = { id: 'a'.repeat(32), s: '1', lc: '' };
  // The first agent may omit `p`; index 6 is just past the last presence, 5.
  expect(() => decodeActiveStatusesEvent({ agents: [agent, { ...agent, p: 6 }] })).toThrow('6');
  expect(() => decodeActiveStatusesEvent({ agents: [{ ...agent, id: 'ann' }] })).toThrow('ann');
});
