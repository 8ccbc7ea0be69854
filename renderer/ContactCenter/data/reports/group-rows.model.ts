import type { ReportData, ReportNode, ReportNodeGroup } from './report.model';

const getValue = (row: ReportNode, columnId: string): unknown => {
  const cell = row[columnId];
  return Array.isArray(cell) ? cell[0] : cell;
};

/**
 * Groups the rows of a report with two breakdowns. In `data`, each total row comes before its
 * detail rows and has no value for the secondary breakdown.
 */
export function mapReportNode(data: ReportData): ReportData {
  const { primary, secondary } = data.breakdowns ?? {};
  if (!primary || !secondary) return data;
  const groups = new Map<unknown, ReportNodeGroup>();
  for (const row of data.nodes as readonly ReportNode[]) {
    const primaryValue = getValue(row, primary);
    if (primaryValue == null) throw new Error("mapReportNode:: can't map primary breakdown");
    const group = groups.get(primaryValue);
    const isTotal = getValue(row, secondary) == null;
    if (group) group.details.push(row);
    else if (isTotal) groups.set(primaryValue, { total: row, details: [] });
    else console.error(`Primary breakdown '${primaryValue}' is not found in resulting data`);
  }
  return { ...data, nodes: [...groups.values()] };
}
