/*
 * Tests how a campaign editor's unsaved changes are laid over a stored campaign, how they are
 * combined with a version that has changed since the edit began, and how disposition assignments
 * follow the dialing mode. The first table applies one delta to `stored` and reads a single path
 * of the result. The merge tests derive the colleague's version and the user's version from the
 * same `campaignBeforeEdit`, because the merge finds each side's changes by comparing with that
 * base.
 */
import type { Campaign } from '@data/campaigns/campaign.model';
import type { DispositionAssignment } from '@data/dispositions/disposition.model';
import {
  applyDelta,
  type CampaignDelta,
  fitAssignmentsToMode,
  isChanged,
  mergeChanges,
} from './campaign-delta.model';

const weekSchedule = [{ isEnabled: true, isFullDay: true, start: '08:00:00', end: '21:00:00' }];
/**
 * Holds only the fields that the tests read, so it has to be cast through `unknown`. The numeric
 * key 13 becomes the string '13' at runtime, like any object key.
 */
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

// Each row has a title, a delta, a dotted path into the edited campaign, and the value expected
// there. Every delta must really differ from `stored`, because the test body also expects
// `isChanged` to return true.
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
  // Walks down one key per path segment: 'generalSettings.end' reads `generalSettings` first, then
  // `end`. All segments except the last must lead to an object, or the next read throws.
  const read = (value: unknown, key: string) => (value as Record<string, unknown>)[key];
  // `toEqual` treats a key set to undefined like a missing key. The cleared `fixedDialingRate`
  // therefore passes in both forms, but fails if the stored 3 is still there.
  expect(path.split('.').reduce(read, applyDelta(stored, delta))).toEqual(expected);
  expect(isChanged(stored, delta)).toBe(true);
});

// The delta isn't empty here. `isChanged` compares the merged values with the stored ones, so a
// key in the delta doesn't count as a change by itself.
it('reports no change when the user has set a value back', () => {
  expect(isChanged(stored, { name: 'Spring', generalSettings: { description: 'Sales' } })).toBe(
    false,
  );
});

describe('a save after a colleague has saved', () => {
  const day = { isEnabled: true, isFullDay: false, start: '08:00:00', end: '21:00:00' };
  const settings = { wrapUpTimeSecs: 5, maxRingTimeSecs: 25 };
  // Only the retry period varies. A test can thus change one nested value and check that
  // `maxAttemptsPerRecord` is still there after the merge.
  const retryAfter = (retryPeriodSec: number): DispositionAssignment => ({
    resultCode: 'RetryCustom',
    customRetryConfig: { retryPeriodSec, maxAttemptsPerRecord: 3 },
  });
  // Common base of all three versions. Both sides keep its state 'Ready' in the first table, so no
  // change is dropped there for having come after the start.
  const campaignBeforeEdit = {
    name: 'Spring',
    state: 'Ready',
    mode: 'Preview',
    agents: ['ann', 'bob'],
    recordLists: ['old'],
    generalSettings: {
      description: 'Sales',
      start: '2026-03-01T08:00:00Z',
      end: '2026-03-10T08:00:00Z',
      businessNumbers: ['1', '2'],
      businessHours: { timezone: 'UTC', weekSchedule: [day, day, day] },
    },
    dialerSettings: {
      dispositionAssignments: { sold: { resultCode: 'Final' }, lost: retryAfter(60) },
      previewDialingSettings: settings,
    },
  } as unknown as Campaign;
  // Differs from `day` in one flag, so its position in a merged week shows whose change was taken
  // for that day.
  const full = { ...day, isFullDay: true };

  // After the title come the colleague's delta, the user's delta and the expected result, all
  // relative to `campaignBeforeEdit`. For the agents, the user has removed bob and added dave. The
  // stored list is bob and cleo, so removing bob leaves cleo, and dave is appended. For the dates,
  // merging would give a start on March 8 and an end on March 5, so both dates come from the
  // user's version: March 1 and March 5.
  it.each<[string, CampaignDelta, CampaignDelta, object]>([
    ['keeps what only the colleague has changed', { name: 'Summer' }, {}, { name: 'Summer' }],
    ['prefers the user’s name', { name: 'Summer' }, { name: 'Autumn' }, { name: 'Autumn' }],
    [
      'merges the agents that both have added and removed',
      { agents: ['bob', 'cleo'] },
      { agents: ['ann', 'dave'] },
      { agents: ['cleo', 'dave'] },
    ],
    [
      'merges weeks by their days',
      { generalSettings: { businessHours: { weekSchedule: [full, day, day] } } },
      { generalSettings: { businessHours: { weekSchedule: [day, day, full] } } },
      { generalSettings: { businessHours: { weekSchedule: [full, day, full] } } },
    ],
    [
      'uses the user’s dates if the merged period would end before it starts',
      { generalSettings: { start: '2026-03-08T08:00:00Z' } },
      { generalSettings: { end: '2026-03-05T08:00:00Z' } },
      { generalSettings: { start: '2026-03-01T08:00:00Z', end: '2026-03-05T08:00:00Z' } },
    ],
    [
      'uses the user’s record list',
      { recordLists: ['theirs'] },
      { recordLists: ['own'] },
      { recordLists: ['own'] },
    ],
    [
      'merges the settings of a mode, and drops only the dispositions that the user has removed',
      {
        dialerSettings: {
          dispositionAssignments: {
            sold: { resultCode: 'Retry' },
            lost: { resultCode: 'Final' },
            new: { resultCode: 'Final' },
          },
          previewDialingSettings: { ...settings, wrapUpTimeSecs: 60 },
        },
      },
      {
        dialerSettings: {
          dispositionAssignments: { sold: { resultCode: 'Final' } },
          previewDialingSettings: { ...settings, maxRingTimeSecs: 30 },
        },
      },
      {
        dialerSettings: {
          dispositionAssignments: { sold: { resultCode: 'Retry' }, new: { resultCode: 'Final' } },
          previewDialingSettings: { wrapUpTimeSecs: 60, maxRingTimeSecs: 30 },
        },
      },
    ],
    [
      'restores all retry rules of a disposition that the colleague has removed and the user has changed',
      { dialerSettings: { dispositionAssignments: {} } },
      {
        dialerSettings: {
          dispositionAssignments: { sold: { resultCode: 'Final' }, lost: retryAfter(120) },
        },
      },
      { dialerSettings: { dispositionAssignments: { lost: retryAfter(120) } } },
    ],
  ])('%s', (_, theirs, own, expected) => {
    // The order of the arguments matters: the stored version, then the common base, then the
    // user's version. Swapping the first and last would give the colleague priority in conflicts.
    const saved = mergeChanges(
      applyDelta(campaignBeforeEdit, theirs),
      campaignBeforeEdit,
      applyDelta(campaignBeforeEdit, own),
    );
    // `applyDelta` replaces the disposition assignments as a whole, so a row that expects
    // assignments has to list all that remain, not just the changed ones.
    expect(saved).toEqual({
      campaign: applyDelta(campaignBeforeEdit, expected),
      hasKeptAllChanges: true,
    });
  });

  // Mixes changes that are allowed after the start (name and agents) with one that isn't (mode).
  // If the mode stays 'Preview', the restriction has been applied.
  const everything: CampaignDelta = { name: 'Autumn', agents: ['ann'], mode: 'Predictive' };
  // The states are those before the edit and at the time of saving. Going from 'Paused' to
  // 'Running' counts as a start, but going from 'Running' to 'Paused' doesn't, so the mode change
  // survives there.
  it.each<[string, Campaign['state'], Campaign['state'], boolean, object]>([
    ['started', 'Ready', 'Running', false, { name: 'Autumn', agents: ['ann'], mode: 'Preview' }],
    ['resumed', 'Paused', 'Running', false, { name: 'Autumn', agents: ['ann'], mode: 'Preview' }],
    ['paused', 'Running', 'Paused', true, everything],
    ['left alone', 'Running', 'Running', true, everything],
  ])(
    'keeps only the changes that are allowed in a campaign that was %s',
    (_, before, now, hasKeptAllChanges, expected) => {
      const found = { ...campaignBeforeEdit, state: before };
      const saved = mergeChanges(
        { ...campaignBeforeEdit, state: now },
        found,
        applyDelta(found, everything),
      );
      // `toMatchObject` checks only the listed fields. The state must be the stored one, since the
      // merge never takes it from the user's version.
      expect(saved).toMatchObject({ hasKeptAllChanges, campaign: { ...expected, state: now } });
    },
  );
});

it('replaces the system dispositions when the mode changes', () => {
  const assignments = { sold: { resultCode: 'Final' }, 13: { resultCode: 'Final' } } as const;
  // `toBe` requires the same object, which callers use to detect that nothing has changed. The
  // allowed id 'lost' has no assignment, but isn't a system disposition, so it isn't added.
  expect(fitAssignmentsToMode(assignments, ['sold', 'lost', '13'], {})).toBe(assignments);
  // 13 is dropped because it is no longer allowed. 12 gets its default 'Retry', and 24 has no
  // default, so it falls back to 'Final'.
  expect(fitAssignmentsToMode(assignments, ['sold', '12', '24'], { 12: 'Retry' })).toEqual({
    sold: { resultCode: 'Final' },
    12: { resultCode: 'Retry' },
    24: { resultCode: 'Final' },
  });
});
