import type { ReportProfile } from '../report-profile.model';
import type { AnalyticsCell, BreakdownPair, ReportData, ReportNode } from '../report.model';

/** The statistics service's response. `columns` contains the aliases of the values in each row. */
export type AnalyticsReportResponse = {
  rows: AnalyticsCell[];
  columns: string[];
  /** The number of rows on all pages. With two breakdowns, only the totals are counted. */
  entries: number;
};

export function mapAnalyticsReportResponse(
  { rows, columns, entries }: AnalyticsReportResponse,
  { reportStructure }: ReportProfile,
  breakdowns: BreakdownPair | undefined,
): ReportData {
  const positions = new Map<string, number>();
  for (const [position, alias] of columns.entries()) {
    if (!positions.has(alias)) positions.set(alias, position);
  }
  const cells = reportStructure.columns.flatMap(({ id, request }) => {
    const cellPositions = request?.showColumns.flatMap((alias) => positions.get(alias) ?? []) ?? [];
    return cellPositions.length ? [{ id, positions: cellPositions }] : [];
  });
  const nodes = rows.map((row): ReportNode => {
    const node: Record<string, AnalyticsCell> = {};
    for (const { id, positions } of cells) {
      const values = positions.map((position) => row[position] ?? null);
      if (values[0] !== null) node[id] = values;
    }
    return node;
  });
  return { nodes, entries, breakdowns, requestDate: new Date().toISOString() };
}
