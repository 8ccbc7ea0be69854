import type { Campaign } from '@data/campaigns/campaign.model';
import { applyDelta, type CampaignDelta, fitAssignments, isChanged } from './campaign-delta.model';

const weekSchedule = [{ isEnabled: true, isFullDay: true, start: '08:00:00', end: '21:00:00' }];
const stored = {
  name: 'Spring',
  agents: ['ann', 'bob'],
  generalSettings: {
    description: 'Sales',
    end: '2026-03-10T08:00:00Z',
    businessHours: { timezone: 'UTC', weekSchedule },
  },
  dialerSettings: {
    dispositionAssignments: { sold: { resultCode: 'Final' }, 13: { resultCode: 'Retry' } },
    predictiveDialingSettings: { fixedDialingRate: 3, wrapUpTimeSecs: 5 },
  },
} as unknown as Campaign;

it.each<[string, CampaignDelta, string, unknown]>([
  [
    'keeps the hours in a new zone',
    { generalSettings: { businessHours: { timezone: 'Asia/Tokyo' } } },
    'generalSettings.businessHours',
    { timezone: 'Asia/Tokyo', weekSchedule },
  ],
  [
    'keeps the other general settings',
    { generalSettings: { description: '' } },
    'generalSettings.end',
    '2026-03-10T08:00:00Z',
  ],
  ['clears a date', { generalSettings: { end: undefined } }, 'generalSettings.end', undefined],
  ['replaces lists', { agents: [] }, 'agents', []],
  [
    'clears one setting of a mode',
    { dialerSettings: { predictiveDialingSettings: { fixedDialingRate: undefined } } },
    'dialerSettings.predictiveDialingSettings',
    { fixedDialingRate: undefined, wrapUpTimeSecs: 5 },
  ],
  [
    'leaves removed assignments out',
    { dialerSettings: { dispositionAssignments: {} } },
    'dialerSettings.dispositionAssignments',
    {},
  ],
])('%s', (_, delta, path, expected) => {
  const read = (value: unknown, key: string) => (value as Record<string, unknown>)[key];
  expect(path.split('.').reduce(read, applyDelta(stored, delta))).toEqual(expected);
  expect(isChanged(stored, delta)).toBe(true);
});

it('has no change left when a value is set back', () => {
  expect(isChanged(stored, { name: 'Spring', generalSettings: { description: 'Sales' } })).toBe(
    false,
  );
});

it('fits the system dispositions to the mode', () => {
  const assignments = { sold: { resultCode: 'Final' }, 13: { resultCode: 'Final' } } as const;
  expect(fitAssignments(assignments, ['sold', 'lost', '13'], {})).toBe(assignments);
  expect(fitAssignments(assignments, ['sold', '12', '24'], { 12: 'Retry' })).toEqual({
    sold: { resultCode: 'Final' },
    12: { resultCode: 'Retry' },
    24: { resultCode: 'Final' },
  });
});
