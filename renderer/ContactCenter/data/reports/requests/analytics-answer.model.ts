import type { ReportColumn, ReportProfile } from '../report-profile.model';
import type { AnalyticsCell, BreakdownPair, ReportData, ReportNode } from '../report.model';

/** The statistics service's response. `columns` contains the aliases of the values in each row. */
export type AnalyticsReportResponse = {
  rows: AnalyticsCell[];
  columns: string[];
  /** The number of rows on all pages. With two breakdowns, detail rows aren't counted. */
  entries: number;
};

/** The positions of a report column's values in each row of the response. */
type CellLocation = { columnId: string; positions: readonly number[] };

/** Leaves out report columns that the response doesn't contain. */
function locateCells(
  responseAliases: readonly string[],
  reportColumns: readonly ReportColumn[],
): CellLocation[] {
  const locations = reportColumns.map(({ id, request }) => {
    const shownAliases = request?.showColumns ?? [];
    const positions = shownAliases.map((alias) => responseAliases.indexOf(alias));
    return { columnId: id, positions: positions.filter((position) => position !== -1) };
  });
  return locations.filter(({ positions }) => positions.length > 0);
}

function toNode(row: AnalyticsCell, cellLocations: readonly CellLocation[]): ReportNode {
  const node: Record<string, AnalyticsCell> = {};
  for (const { columnId, positions } of cellLocations) {
    const cell = positions.map((position) => row[position] ?? null);
    const [mainValue] = cell;
    if (mainValue !== null) node[columnId] = cell;
  }
  return node;
}

export function mapAnalyticsReportResponse(
  { rows, columns, entries }: AnalyticsReportResponse,
  { reportStructure }: ReportProfile,
  breakdowns: BreakdownPair | undefined,
): ReportData {
  const cellLocations = locateCells(columns, reportStructure.columns);
  const nodes = rows.map((row) => toNode(row, cellLocations));
  return { nodes, entries, breakdowns, requestDate: new Date().toISOString() };
}
