import { objectKeys } from '@core/utils/object-utils.model';
import type { ReportColumn, ReportProfile } from '@data/reports/report-profile.model';
import { isGrouped, type ReportData, type ReportNode } from '@data/reports/report.model';
import type {
  ChartAxisEntity,
  ChartBoardData,
  StackedChartData,
} from '@ui-kit/charts/chart-data.model';
import { ThemeColor } from '@ui-kit/theme/theme-constants.model';
import { readMainNumber, readTexts } from '../result-value.model';

/** Returns the label and the icon for a value of a breakdown. */
export type NameValue = (column: ReportColumn, value: unknown) => Omit<ChartAxisEntity, 'size'>;
type Options = {
  /** If undefined, the chart includes all columns. */
  shownColumns?: readonly string[];
  nameValue: NameValue;
};

const labelWidth = 168;

function findBreakdown(
  { reportStructure }: ReportProfile,
  rank: 'Primary' | 'Secondary',
  id: string,
): ReportColumn {
  const breakdown = reportStructure.columns.find((column) => column.id === id);
  if (!breakdown) throw new Error(`${rank} breakdown column should be in report schema`);
  return breakdown;
}

/**
 * Creates a bar for each row. With two breakdowns, there is a separate chart for each value of the
 * primary breakdown.
 */
export function createReportChart(
  { nodes, breakdowns }: ReportData,
  profile: ReportProfile,
  { shownColumns, nameValue }: Options,
): ChartBoardData<StackedChartData> {
  const { columns, chartGroups } = profile.reportStructure;
  const chartColumns = chartGroups.flatMap((group) => group.columns);
  const drawnColumnIds = new Set(
    chartColumns
      .filter(({ columnId, hidden }) => !hidden && (shownColumns?.includes(columnId) ?? true))
      .map(({ columnId }) => columnId),
  );
  const charts = isGrouped(nodes)
    ? nodes.map(({ total, details }) => ({ total, rows: details }))
    : [{ total: null, rows: nodes as readonly ReportNode[] }];
  const [firstRow] = charts.flatMap(({ total, rows }) => total ?? rows);
  const primaryId = breakdowns?.primary ?? objectKeys(firstRow ?? {})[0];
  if (!primaryId) return { self: [] };

  const primary = findBreakdown(profile, 'Primary', primaryId);
  const barColumn = breakdowns?.secondary
    ? findBreakdown(profile, 'Secondary', breakdowns.secondary)
    : primary;
  const series = columns.filter(({ id }) => drawnColumnIds.has(id) && id !== barColumn.id);
  const toBars = (rows: readonly ReportNode[]) =>
    rows
      .filter((row) => row[barColumn.id] != null)
      .map((row) => ({ row, key: readTexts(row[barColumn.id]).main }))
      .filter(({ key }) => key !== '');
  const toValues = (row: ReportNode) =>
    series.map(({ id }) => ({ group: id, value: readMainNumber(row[id]) ?? 0 }));

  return {
    self: charts.map(
      ({ rows }) => new Map(toBars(rows).map(({ key, row }) => [key, toValues(row)])),
    ),
    meta: {
      charts: charts.map(({ total }) => ({
        label: total ? nameValue(primary, total[primary.id]).label : primary.name,
      })),
      axis: {
        entities: Object.fromEntries(
          charts
            .flatMap(({ rows }) => toBars(rows))
            .map(({ key, row }) => [
              key,
              { ...nameValue(barColumn, row[barColumn.id]), size: { width: labelWidth } },
            ]),
        ),
      },
      entity: { size: 24 },
      theme: Object.fromEntries(
        chartColumns.map(({ columnId, color, border }) => [
          columnId,
          columns.some(({ id }) => id === columnId)
            ? { color, border }
            : { color: ThemeColor.ACCENT_130 },
        ]),
      ),
      widthCalculation: 'dynamic',
    },
  };
}
