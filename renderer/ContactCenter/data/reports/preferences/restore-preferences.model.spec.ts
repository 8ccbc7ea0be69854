import { DateTime } from 'luxon';
import { callLogProfile } from '../profiles/call-log-profile.model';
import { getDefaultColumnIds } from '../report-profile.model';
import { restoreReportPreferences } from './restore-preferences.model';

const guid = '0f8fad5b-d9cb-469f-a165-70867728950e';
const stored = {
  reportProfileId: 'callLog',
  isCompact: true,
  period: { id: '30days', timezoneId: 'America/Chicago' },
  search: { target: '', type: 'note', input: 'refund' },
};
const defaults = getDefaultColumnIds(callLogProfile);
const restore = (fields: object) =>
  restoreReportPreferences({ ...stored, ...fields }, [callLogProfile]);

it.each<[string, object]>([
  ['has no report', { reportProfileId: 7 }],
  ['belongs to a report that no longer exists', { reportProfileId: 'faxLog' }],
  ['lacks its density', { isCompact: undefined }],
  ['has a text to search, but not where', { search: { target: 'refund', type: null } }],
])('drops a stored view that %s', (_, fields) => expect(restore(fields)).toBeNull());

it.each<[string, object, object]>([
  ['a view as it was', {}, stored],
  ['the default columns as none', { shownColumns: defaults }, { shownColumns: undefined }],
  [
    'the default columns in another order',
    { shownColumns: defaults.toReversed() },
    { shownColumns: defaults.toReversed() },
  ],
  [
    'columns under their former ids',
    { shownColumns: ['callID', `active-call-${guid}`, 'note', 'note'] },
    { shownColumns: [guid, 'note'] },
  ],
  [
    'filters under their former keys',
    { filters: { effectiveDuration: 45, agents: { guids: [] }, messageType: ['FAX'] } },
    { filters: { 'effective-duration': 45, employee: { guids: [] } } },
  ],
  [
    'a period without a time zone as one of the user',
    { period: { id: 'today' } },
    { period: { id: 'today', timezoneId: DateTime.now().zoneName } },
  ],
  ['no filter of a wrong type', { filters: { serviceLevel: '20' } }, { filters: {} }],
  ['no sorting in an unknown order', { sorting: { a: { id: 'x', order: 'up' } } }, { sorting: {} }],
])('restores %s', (_, fields, expected) => expect(restore(fields)).toMatchObject(expected));
