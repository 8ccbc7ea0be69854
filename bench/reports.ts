/*
 * Times how long the team productivity report takes to turn a synthetic backend answer into
 * grouped rows, and appends the figures of the report's table and controls. The columns come from
 * the mapped report profile, and the rows are generated to fit them. Only the mapping and grouping
 * are timed; definition, profile and rows are prepared beforehand.
 */
import definitions from '../renderer/ContactCenter/assets/features/reports.json';
import { mapReportNode } from '../renderer/ContactCenter/data/reports/group-rows.model';
import { mapReportProfile } from '../renderer/ContactCenter/data/reports/profiles/map-profile.model';
import type { ReportProfileDefinition } from '../renderer/ContactCenter/data/reports/profiles/profile-definition.model';
import { mapAnalyticsReportResponse } from '../renderer/ContactCenter/data/reports/requests/analytics-answer.model';
import type { MainStatus } from '../renderer/ContactCenter/data/statuses/main-status.model';
import { type Figure, measure } from '../tools/figures.ts';
import { measureReportTable } from './support/report-table.ts';
import { measureReportControls } from './support/report-controls.ts';

const EMPLOYEES = 100;
const SESSIONS = 30;
const STATUSES = 40;

/** Creates the rows of the backend's answer: for each employee, a total and then each session. */
function createRows(columns: string[]): (string | number | null)[][] {
  const rowsPerEmployee = 1 + SESSIONS;
  // Each employee takes 31 consecutive rows, which makes 3,100 in all. Row 31 is the total of
  // `employee 1`, because 31 % 31 is 0, and row 32 is that employee's first session.
  return Array.from({ length: EMPLOYEES * rowsPerEmployee }, (_, row) => {
    const employee = `employee ${Math.floor(row / rowsPerEmployee)}`;
    const isTotal = row % rowsPerEmployee === 0;
    const sessionTime = isTotal ? null : '2026-03-01T09:00:00';
    return columns.map((name, column) => {
      if (name === 'EmployeeId') return employee;
      // `SessionDuration` shares the prefix but holds a number, so it is filled like the other
      // columns. The remaining session columns are null in a total, which sets it apart from the
      // sessions.
      const isSessionTime = name.startsWith('Session') && name !== 'SessionDuration';
      return isSessionTime ? sessionTime : row + column;
    });
  });
}

/** Measures how long it takes to map and group the rows of the report with the most columns. */
function measureTeamProductivity(): number {
  const statuses = Array.from({ length: STATUSES }, (_, index): MainStatus => {
    const id = `00000000-0000-0000-0000-${String(index).padStart(12, '0')}`;
    const systemPresence = index % 2 ? 'available' : 'dnd';
    const flags = { isSystem: false, isDeleted: false, selectable: 'selectable' } as const;
    return { id, name: `Status ${index}`, systemPresence, ...flags };
  });
  const definition = (definitions as unknown as ReportProfileDefinition[]).find(
    ({ id }) => id === 'team-productivity',
  );
  if (!definition) throw new Error('There is no report on the productivity of the team');
  const catalogs = { statuses, dispositions: [], managerRole: undefined };
  const profile = mapReportProfile(definition, catalogs);
  // A column without a request adds nothing here. The same list goes into the answer and into
  // `createRows`, so each value stands at the index of its column.
  const columns = profile.reportStructure.columns.flatMap(
    ({ request }) => request?.showColumns ?? [],
  );
  const answer = { rows: createRows(columns), columns, entries: EMPLOYEES };
  const breakdowns = { primary: 'employee', secondary: 'session' };
  return measure(() => {
    const { nodes } = mapReportNode(mapAnalyticsReportResponse(answer, profile, breakdowns));
    // Guards against timing a mapping that didn't group: 3,100 rows must become 100 top-level
    // nodes, one for each employee.
    if (nodes.length !== EMPLOYEES) throw new Error('The rows were not grouped by employee');
  });
}

export default async function measureReports(): Promise<Figure[]> {
  return [
    {
      name: `${EMPLOYEES} employees with ${SESSIONS} sessions and ${STATUSES} statuses, mapped and grouped`,
      value: measureTeamProductivity(),
      unit: 'ms',
      limit: 20,
    },
    ...(await measureReportTable()),
    ...(await measureReportControls()),
  ];
}
