/*
 * Checks which stored settings are rejected, and how the others are repaired or converted from
 * older formats. Each case puts a few fields over one valid record, so a failure points to those
 * fields. The second table uses `toMatchObject`, so its cases name just the fields that matter.
 */
import { DateTime } from 'luxon';
import { callLogProfile } from '../profiles/call-log-profile.model';
import { getDefaultColumnIds } from '../report-profile.model';
import { restoreReportPreferences } from './restore-preferences.model';

const guid = '0f8fad5b-d9cb-469f-a165-70867728950e';
/**
 * `input` is a field that the restoring code doesn't know. The case without a change expects it
 * back, so unknown fields must survive.
 */
const stored = {
  reportProfileId: 'callLog',
  isCompact: true,
  period: { id: '30days', timezoneId: 'America/Chicago' },
  search: { target: '', type: 'note', input: 'refund' },
};
const defaults = getDefaultColumnIds(callLogProfile);
const restore = (fields: object) =>
  restoreReportPreferences({ ...stored, ...fields }, [callLogProfile]);

// An explicit `undefined` also overwrites the valid value, because spreading copies it.
it.each<[string, object]>([
  ['belong to no report', { reportProfileId: 7 }],
  ['belong to a report that no longer exists', { reportProfileId: 'faxLog' }],
  ['do not contain the density', { isCompact: undefined }],
  ['contain a search text, but no search type', { search: { target: 'refund', type: null } }],
])('ignores stored settings that %s', (_, fields) => expect(restore(fields)).toBeNull());

// The order of the columns matters: the reversed defaults are a choice of the user and must be
// kept. In the case with old ids, `callID` is dropped, the prefixed id shrinks to its guid, and
// the repeated `note` is kept once.
it.each<[string, object, object]>([
  ['valid settings without a change', {}, stored],
  ['the default columns as undefined', { shownColumns: defaults }, { shownColumns: undefined }],
  [
    'the default columns in another order',
    { shownColumns: defaults.toReversed() },
    { shownColumns: defaults.toReversed() },
  ],
  [
    'columns with their old ids',
    { shownColumns: ['callID', `active-call-${guid}`, 'note', 'note'] },
    { shownColumns: [guid, 'note'] },
  ],
  [
    'filters with their old keys',
    { filters: { effectiveDuration: 45, agents: { guids: [] }, messageType: ['FAX'] } },
    { filters: { 'effective-duration': 45, employee: { guids: [] } } },
  ],
  [
    'a period without a time zone, which gets the one of the user',
    { period: { id: 'today' } },
    { period: { id: 'today', timezoneId: DateTime.now().zoneName } },
  ],
  ['no filter with a wrong type', { filters: { serviceLevel: '20' } }, { filters: {} }],
  [
    'no sorting with an unknown order',
    { sorting: { a: { id: 'x', order: 'up' } } },
    { sorting: {} },
  ],
])('restores %s', (_, fields, expected) => expect(restore(fields)).toMatchObject(expected));
