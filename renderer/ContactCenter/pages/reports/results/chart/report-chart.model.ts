/*
 * Converts report rows to the data of stacked bar charts. `createReportChart` finds the breakdown
 * columns, selects the columns to draw as series, and then builds a map from bar key to values for
 * each chart. The labels, icons and colours go into `meta`. Charts and their labels are matched by
 * index, and bars and their labels by key, so both sides must be built from the same `charts` and
 * `toBars`.
 */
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
  // Fails early if the data names a column that the profile doesn't have.
  const breakdown = reportStructure.columns.find((column) => column.id === id);
  if (!breakdown) throw new Error(`${rank} breakdown column should be in report schema`);
  return breakdown;
}

/** If the data doesn't name the breakdowns, the first column is the primary breakdown. */
function getPrimaryId({ nodes, breakdowns }: ReportData): string | undefined {
  // In grouped data the cells of the primary breakdown are in the total row. Without any rows or
  // named breakdowns the result is undefined, and the chart stays empty.
  const firstRow = isGrouped(nodes) ? nodes[0]?.total : nodes[0];
  return breakdowns?.primary ?? objectKeys(firstRow ?? {})[0];
}

const getChartColumns = ({ reportStructure }: ReportProfile) =>
  reportStructure.chartGroups.flatMap((group) => group.columns);

function getDrawnColumns(
  profile: ReportProfile,
  shownColumnIds: readonly string[] | undefined,
): ReportColumn[] {
  // Only an undefined list shows everything. An empty list hides all columns, because `??` keeps
  // the false from `includes`.
  const isShown = (id: string) => shownColumnIds?.includes(id) ?? true;
  // The set removes duplicates, since a column can be listed in several chart groups.
  const drawnIds = new Set(
    getChartColumns(profile)
      .filter(({ columnId, hidden }) => !hidden && isShown(columnId))
      .map(({ columnId }) => columnId),
  );
  // Filtering the report's columns, rather than returning the ids, gives the series the order of
  // the report and drops chart columns that the report lacks.
  return profile.reportStructure.columns.filter(({ id }) => drawnIds.has(id));
}

/** Returns the colours of the chart columns, by column id. */
function getTheme(profile: ReportProfile) {
  const { columns } = profile.reportStructure;
  return Object.fromEntries(
    getChartColumns(profile).map(({ columnId, color, border }) => {
      // Chart columns that aren't in the report get a fixed accent colour instead of their own.
      const isInReport = columns.some(({ id }) => id === columnId);
      return [columnId, isInReport ? { color, border } : { color: ThemeColor.ACCENT_130 }];
    }),
  );
}

/**
 * Creates a bar for each row. With two breakdowns, there is a separate chart for each value of the
 * primary breakdown.
 */
export function createReportChart(
  data: ReportData,
  profile: ReportProfile,
  { shownColumns, nameValue }: Options,
): ChartBoardData<StackedChartData> {
  const primaryId = getPrimaryId(data);
  if (!primaryId) return { self: [] };

  const { nodes, breakdowns } = data;
  // Flat rows form a single chart without a total, which is then labelled with the name of the
  // breakdown column.
  const charts = isGrouped(nodes)
    ? nodes.map(({ total, details }) => ({ total, rows: details }))
    : [{ total: null, rows: nodes as readonly ReportNode[] }];
  const primary = findBreakdown(profile, 'Primary', primaryId);
  // With two breakdowns the primary one separates the charts, so the bars come from the secondary
  // one.
  const barColumn = breakdowns?.secondary
    ? findBreakdown(profile, 'Secondary', breakdowns.secondary)
    : primary;
  // The column that names the bars must not be drawn as a value too.
  const series = getDrawnColumns(profile, shownColumns).filter(({ id }) => id !== barColumn.id);
  // Leaves out rows that have no name for their bar. The loose `!= null` covers null and
  // undefined, while a day of 0 stays as the key '0'.
  const toBars = (rows: readonly ReportNode[]) =>
    rows
      .filter((row) => row[barColumn.id] != null)
      .map((row) => ({ row, key: readTexts(row[barColumn.id]).main }))
      .filter(({ key }) => key !== '');
  // A missing number becomes 0, so that each bar has the same groups in the same order.
  const toValues = (row: ReportNode) =>
    series.map(({ id }) => ({ group: id, value: readMainNumber(row[id]) ?? 0 }));

  // The bars are in a `Map` because it keeps the order of the rows. A plain object would move
  // integer-like keys such as '6' and '0' into ascending order. If two rows of a chart have the
  // same key, the last one replaces the values of the first.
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
      theme: getTheme(profile),
      widthCalculation: 'dynamic',
    },
  };
}
