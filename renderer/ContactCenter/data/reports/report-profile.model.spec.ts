import { getReportMode } from './report-profile.model';
import type { ReportMode } from './report.model';

it.each<[string, ReportMode | undefined, ReportMode[], ReportMode]>([
  ['the chosen one', 'chart', ['table', 'chart'], 'chart'],
  ['that of the report without a choice', undefined, ['table', 'chart'], 'table'],
  ['that of the report if it no longer offers the chosen one', 'chart', ['table'], 'table'],
])('shows a report in the mode: %s', (_, mode, availableModes, expected) => {
  expect(getReportMode(mode, { availableModes, defaultMode: 'table' })).toBe(expected);
});
