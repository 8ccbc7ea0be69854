import { objectEntries } from '@core/utils/object-utils.model';
import { guidFromNumber } from '@core/utils/guid-utils.model';
import { UserIconComponent } from '@data/people/user-icon.component';
import type {
  ChartBoardData,
  ChartColors,
  ChartDescriptor,
  ChartMeta,
  PieChartData,
  StackedChartData,
} from '@ui-kit/charts/chart-data.model';
import { DefaultEntityInfoComponent } from '@ui-kit/charts/default-entity-info.component';
import {
  IconCheckComponent,
  IconMergeComponent,
  IconPhoneComponent,
  IconTranscriptionComponent,
} from '@ui-kit/icons/icons.component';
import { ThemeColor, ThemeFont } from '@ui-kit/theme/theme-constants.model';
import type { LegendBlock } from './chart-legend.component';

const statuses = {
  available: { label: 'Available', theme: { color: ThemeColor.ACCENT_140 } },
  'on-call': { label: 'On a call', theme: { color: ThemeColor.SECONDARY_260 } },
  'wrap-up': { label: 'Wrap Up', theme: { color: ThemeColor.SECONDARY_200 } },
  dnd: { label: 'Do not disturb', theme: { color: ThemeColor.WARN_130 } },
  'outbounds-call-only': {
    label: 'Outbound calls only',
    theme: { color: ThemeColor.PRIMARY_180, border: ThemeColor.ACCENT_140 },
  },
};
const webphone = {
  online: { label: 'Online', theme: { color: ThemeColor.SECONDARY_160 } },
  offline: { label: 'Offline', theme: { color: ThemeColor.SECONDARY_170 } },
};
type Groups = Record<string, { label: string; theme: ChartColors }>;

const people = ['Ann Okafor', 'Omar Weaver', 'Julia Brandt', 'Marek Novak'].map((name, index) => ({
  id: guidFromNumber(index + 1),
  name,
}));
/** Assigns the first value to the first person, the second value to the second, and so on. */
const toPersonEntries = <Value>(values: readonly Value[]) =>
  people.flatMap(({ id }, index) => {
    const value = values[index];
    return value === undefined ? [] : [[id, value] as const];
  });

const toChart = (groups: Groups, rows: readonly (readonly number[])[]): StackedChartData =>
  new Map(
    toPersonEntries(rows).map(([id, row]) => [
      id,
      Object.keys(groups).map((group, index) => ({ group, value: row[index] ?? 0 })),
    ]),
  );

const charts = [
  toChart(statuses, [
    [10, 50, 0, 20, 20],
    [60, 20, 5, 10, 5],
    [10, 5, 5, 15, 65],
    [0, 30, 30, 5, 35],
  ]),
  toChart(webphone, [
    [90, 10],
    [48, 52],
    [55, 45],
    [59, 41],
  ]),
];
const toIndicatorData = (values: number[]) => Object.fromEntries(toPersonEntries(values));
const descriptors: ChartDescriptor[] = [
  {
    label: 'Solved Tasks',
    icon: IconCheckComponent,
    indicators: [
      { data: toIndicatorData([0.81, 0.9, 0.88, 0.87]) },
      {
        data: toIndicatorData([0.1, 0.2, 0.25, 0.34]),
        meta: { variant: 'curved', color: ThemeColor.SECONDARY_100 },
      },
    ],
  },
  {
    label: 'Missed Calls',
    icon: IconTranscriptionComponent,
    indicators: [
      {
        data: toIndicatorData([0.22, 0.25, 0.31, 0.32]),
        meta: { color: ThemeColor.SECONDARY_200 },
      },
    ],
  },
];

const repeat = <Item>(items: readonly Item[], count: number): Item[] =>
  Array.from({ length: count }, () => items)
    .flat()
    .slice(0, count);

/** Creates `count` charts, which alternate between user statuses and softphone statuses. */
export const createStackedData = ({
  count,
  labelWidth,
  ...meta
}: { count: number; labelWidth: number } & ChartMeta): ChartBoardData<StackedChartData> => ({
  self: repeat(charts, count),
  meta: {
    charts: repeat(descriptors, count),
    axis: {
      entities: Object.fromEntries(
        people.map(({ id, name }) => [
          id,
          {
            label: name,
            icon: { component: UserIconComponent, inputs: { size: 'small', name } },
            size: { width: labelWidth },
          },
        ]),
      ),
    },
    entity: { size: 24 },
    text: {
      font: { family: ThemeFont.PRIMARY, size: '12px', weight: 700 },
      line: { height: '16px' },
    },
    theme: Object.fromEntries(
      objectEntries({ ...statuses, ...webphone }).map(([key, { theme }]) => [key, theme]),
    ),
    entityInfoComponent: DefaultEntityInfoComponent,
    ...meta,
  },
});

/** Creates the legend for the charts. Entries without a value in any chart are marked as empty. */
export function createStackedLegend(
  { self: shownCharts, meta }: ChartBoardData<StackedChartData>,
  areIndicatorsHidden: boolean,
): LegendBlock[] {
  const bars = shownCharts.flatMap((chart) => [...chart.values()].flat());
  const filledGroups = new Set(bars.filter(({ value }) => value > 0).map(({ group }) => group));
  const toEntities = (groups: Groups) =>
    objectEntries(groups).map(([id, group]) => ({ id, ...group, isEmpty: !filledGroups.has(id) }));
  const [statusChart, webphoneChart] = meta?.charts ?? [];
  const indicators = [...(statusChart?.indicators ?? []), ...(webphoneChart?.indicators ?? [])];
  return [
    {
      label: 'User Statuses',
      icon: IconCheckComponent,
      hidden: statusChart?.hidden,
      entities: toEntities(statuses),
    },
    {
      label: 'Webphone Status',
      icon: IconPhoneComponent,
      hidden: webphoneChart?.hidden,
      entities: toEntities(webphone),
    },
    {
      label: 'Indicators',
      icon: IconMergeComponent,
      hidden: areIndicatorsHidden,
      entities: indicators.map((indicator, index) => ({
        id: `${index}`,
        label: `${index + 1} indicator`,
        theme: { color: indicator.meta?.color ?? ThemeColor.ACCENT_140 },
      })),
    },
  ];
}

const slices = [
  { key: 'a', label: 'Ann', value: 18, theme: { color: ThemeColor.WARN_130 } },
  {
    key: 'b',
    label: 'Omar',
    value: 109,
    theme: { color: ThemeColor.PRIMARY_180, border: ThemeColor.ACCENT_140 },
  },
  { key: 'c', label: 'Julia', value: 43, theme: { color: ThemeColor.ACCENT_140 } },
  { key: 'd', label: 'Marek', value: 54, theme: { color: ThemeColor.SECONDARY_260 } },
  { key: 'e', label: 'Taylor', value: 13, theme: { color: ThemeColor.SECONDARY_200 } },
];

export const pieData: ChartBoardData<PieChartData> = {
  self: [new Map(slices.map(({ key, value }) => [key, value]))],
  meta: {
    theme: Object.fromEntries(slices.map(({ key, theme }) => [key, theme])),
    sortBy: (a, b) => a.localeCompare(b),
  },
};
export const pieLegend: LegendBlock[] = [
  { entities: slices.map(({ key, label, theme }) => ({ id: key, label, theme })) },
];
