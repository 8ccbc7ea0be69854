import type { ReportData, ReportNode, ReportNodeGroup } from './report.model';

const getValue = (row: ReportNode, columnId: string): unknown => {
  const cell = row[columnId];
  return Array.isArray(cell) ? cell[0] : cell;
};

/**
 * Groups the detail rows of a report with two breakdowns under their totals. Totals have no
 * secondary value, and each total precedes its details.
 */
export function mapReportNode(data: ReportData): ReportData {
  const { primary, secondary } = data.breakdowns ?? {};
  if (!primary || !secondary) return data;
  const groups = new Map<unknown, ReportNodeGroup>();
  for (const row of data.nodes as readonly ReportNode[]) {
    const value = getValue(row, primary);
    if (value == null) throw new Error("mapReportNode:: can't map primary breakdown");
    const group = groups.get(value);
    if (group) group.details.push(row);
    else if (getValue(row, secondary) == null) groups.set(value, { total: row, details: [] });
    else console.error(`Primary breakdown '${value}' is not found in resulting data`);
  }
  return { ...data, nodes: [...groups.values()] };
}
