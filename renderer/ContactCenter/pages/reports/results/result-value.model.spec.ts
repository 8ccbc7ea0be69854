/*
 * Checks how raw report values become trends, texts and numbers, and when a missing value gets an
 * explanation. The readers take values of unknown type, so the cases include nulls, single figures
 * and text that isn't a number.
 */
import type { ReportNode } from '@data/reports/report.model';
import type { ReportColumn } from '@data/reports/report-profile.model';
import { DateTime } from 'luxon';
import { explainMissingValue, readMainNumber, readTexts, readTrend } from './result-value.model';

const goodIfMore = { up: 'positive', down: 'negative' } as const;
// Each array holds the change and then the percentage. The sign of the change sets the direction,
// and the percentage loses its sign, so `[-5, -25]` becomes 25 with a downward trend.
it.each<[string, unknown, ReportColumn['trend'], object | null]>([
  ['a rise is good', [5, 25], goodIfMore, { value: 25, trendUp: true, trendPositive: true }],
  ['a fall is bad', [-5, -25], goodIfMore, { value: 25, trendUp: false, trendPositive: false }],
  ['no change has no arrow', [0, 0], goodIfMore, { value: 0, showTrend: false }],
  [
    'a share is no trend',
    [12, 40],
    { up: 'neutral', down: 'neutral' },
    { value: 40, showTrend: false },
  ],
  ['the first period has no change', [null, null], goodIfMore, null],
  ['a single figure has no trend', 5, goodIfMore, null],
])('reads the change: %s', (_, value, trend, expected) => {
  const change = readTrend(value, { trend });
  if (expected) expect(change).toMatchObject(expected);
  else expect(change).toBeNull();
});

it('reads texts and numbers as the services send them', () => {
  expect(readTexts(['id', 'The "big" one'])).toEqual({ main: 'id', additional: 'The "big" one' });
  // The first entry is parsed from a string and is too large for 32 bits, so it must not be cut to
  // an integer of that size.
  expect(readMainNumber(['12345678901', 3])).toBe(12345678901);
  expect(readMainNumber('none')).toBeNull();
});

describe('the explanation of a missing value', () => {
  const explain = (
    profileId: string,
    id: string,
    { isTimeRow = false, trackingStart = '2024-05-01', callStart = '2024-05-02' } = {},
    breakdownType?: 'time',
  ) => {
    // Luxon reads the call's date in local time, while `Date.parse` reads a plain date as UTC. The
    // full day between the dates keeps the results the same in every time zone.
    const report = { callStart: DateTime.fromISO(callStart) } as ReportNode;
    const options = { isTimeRow, trackingStart };
    return explainMissingValue({ profileId, report }, { id, breakdownType }, options);
  };

  it('says that only periods of time have changes', () => {
    const message = 'Time metric is available for time breakdowns only';
    expect(explain('call-volume', 'dynamic', {}, 'time')).toBe(message);
    expect(explain('call-volume', 'dynamic', { isTimeRow: true }, 'time')).toBeNull();
  });

  it('says that the call is older than the metric', () => {
    const before = { callStart: '2024-04-30' };
    expect(explain('callLog', 'talkTimeInSec', before)).toContain('predates tracking');
    // An empty date is parsed as NaN. Comparisons with NaN are false, so the call counts as older
    // than the metric.
    expect(explain('callLog', 'talkTimeInSec', { trackingStart: '' })).toContain('predates');
    expect(explain('callLog', 'talkTimeInSec')).toBeNull();
    // This column isn't in the list of metrics that were tracked later, so even an old call gets
    // no explanation.
    expect(explain('callLog', 'dialTimeInSec', before)).toBeNull();
  });
});
