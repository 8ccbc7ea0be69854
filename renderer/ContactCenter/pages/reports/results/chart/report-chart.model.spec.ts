/*
 * Checks `createReportChart` with the shipped 'call-volume' profile. Flat rows must give one
 * chart, and grouped rows one chart per group. The stub for names puts the column id and the value
 * into the label, so that the expectations show which column was named.
 */
import { getShippedProfile } from '@data/reports/testing/shipped-profiles';
import type { ReportData } from '@data/reports/report.model';
import { createReportChart, type NameValue } from './report-chart.model';

const profile = getShippedProfile('call-volume');
/**
 * 'outbound-missed' comes first here but second in the expected bars, because the order of the
 * profile counts. The last two columns must not be drawn.
 */
const shownColumns = ['outbound-missed', 'inbound-connected', 'inbound', 'inbound-consulted'];
/**
 * Accepts a cell as an array or a single value: both `[6]` and `6` give 'day-of-week 6'.
 */
const nameValue: NameValue = ({ id }, value) => ({ label: `${id} ${[value].flat()[0]}` });
const requestDate = '2026-03-01T10:00:00Z';

/**
 * A null day leaves out the whole cell, but a null `connected` stays in its cell as `[null,
 * 12.5]`.
 */
const createRow = (dayOfWeek: number | null, connected: number | null, employee?: string) => ({
  ...(employee && { employee: [employee] }),
  ...(dayOfWeek !== null && { 'day-of-week': [dayOfWeek] }),
  'inbound-connected': [connected, 12.5],
  'inbound-consulted': [7], // Belongs to no chart
  inbound: [9],
});

it('draws a bar for each row, with the visible columns that belong to a chart', () => {
  const data: ReportData = {
    nodes: [createRow(6, 4), createRow(0, null)],
    breakdowns: { primary: 'day-of-week' },
    requestDate,
  };
  const { self, meta } = createReportChart(data, profile, { shownColumns, nameValue });
  // Spreading the maps also checks the order of the bars: 6 stays before 0, as in the rows. A null
  // value and the absent 'outbound-missed' cell both become 0.
  expect(self.map((chart) => [...chart])).toEqual([
    [
      [
        '6',
        [
          { group: 'inbound-connected', value: 4 },
          { group: 'outbound-missed', value: 0 },
        ],
      ],
      [
        '0',
        [
          { group: 'inbound-connected', value: 0 },
          { group: 'outbound-missed', value: 0 },
        ],
      ],
    ],
  ]);
  expect(meta?.axis?.entities?.['6']?.label).toBe('day-of-week 6');
});

it('draws a chart for each value of the primary breakdown if there are two breakdowns', () => {
  // The total has no day, as it covers all the days of its employee.
  const group = (employee: string) => ({
    total: createRow(null, 30, employee),
    details: [createRow(2, 10, employee), createRow(1, 20, employee)],
  });
  const data: ReportData = {
    nodes: [group('Ann'), group('Omar')],
    breakdowns: { primary: 'employee', secondary: 'day-of-week' },
    requestDate,
  };
  const { self, meta } = createReportChart(data, profile, { nameValue });
  expect(self.map((chart) => [...chart.keys()])).toEqual([
    ['2', '1'],
    ['2', '1'],
  ]);
  expect(meta?.charts?.map((chart) => chart?.label)).toEqual(['employee Ann', 'employee Omar']);
});
