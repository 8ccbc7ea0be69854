/*
 * Checks how getReportMode settles on a mode.
 */
import { getReportMode } from './report-profile.model';
import type { ReportMode } from './report.model';

it.each<[string, ReportMode | undefined, ReportMode[], ReportMode]>([
  ['the mode that the user has chosen', 'chart', ['table', 'chart'], 'chart'],
  ['the default mode if the user has chosen none', undefined, ['table', 'chart'], 'table'],
  ['the default mode if the chosen one is no longer available', 'chart', ['table'], 'table'],
])('shows a report in %s', (_, mode, availableModes, expected) => {
  // The default is 'table' in every case, so only the first row, which expects 'chart', proves
  // that a chosen mode wins.
  expect(getReportMode(mode, { availableModes, defaultMode: 'table' })).toBe(expected);
});
