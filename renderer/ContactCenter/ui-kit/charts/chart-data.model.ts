import type { Type } from '@angular/core';
import { ThemeColor } from '@ui-kit/theme/theme-constants.model';

export type ChartVariant = 'pie' | 'vertical-stacked-bar' | 'stacked-normalized-bar';

/** One value of a bar. The group is the key of its series. */
export type ChartValue = { group: string; value: number };
/** Maps, because the keys of a record that are numbers lose their order. */
export type StackedChartData = ReadonlyMap<string, readonly ChartValue[]>;
export type PieChartData = ReadonlyMap<string, number>;

/** A line over the bars of one chart: a fraction from 0 to 1 for each entity. */
export type ChartIndicator = {
  data: Readonly<Record<string, number>>;
  meta?: { variant?: 'curved' | 'straight'; color?: string };
};

export type ChartDescriptor = {
  label?: string;
  icon?: Type<unknown>;
  hidden?: boolean;
  indicators?: readonly ChartIndicator[];
};

/** The label of a bar. Its size is in px. */
export type ChartAxisEntity = {
  label: string;
  icon?: { component: Type<unknown>; inputs?: Record<string, unknown> };
  size?: { width?: number; height?: number };
};

export type ChartColors = { color?: string; border?: string };

export type ChartMeta = {
  charts?: readonly (ChartDescriptor | undefined)[];
  axis?: { entities?: Readonly<Record<string, ChartAxisEntity>> };
  /** The thickness of a bar in px. */
  entity?: { size?: number };
  /** Each series or slice has its colours under its key. */
  theme?: Readonly<Record<string, ChartColors>>;
  text?: {
    color?: string;
    font?: { family?: string; size?: string; weight?: number };
    line?: { height?: string };
  };
  /** Shown in a popup for the bar that was clicked. A `ChartEntityInfoDirective`. */
  entityInfoComponent?: Type<unknown>;
  /** Orders the slices of a ring by their keys. */
  sortBy?: (a: string, b: string) => number;
  /** "dynamic" gives each bar its room and lets the board scroll. */
  widthCalculation?: 'by-container' | 'dynamic';
};

/** What a board shows: its charts from left to right. */
export type ChartBoardData<Chart = StackedChartData | PieChartData> = {
  self: readonly Chart[];
  meta?: ChartMeta;
};

const seriesColors = [
  ThemeColor.SECONDARY_100,
  ThemeColor.ACCENT_130,
  ThemeColor.SECONDARY_170,
  ThemeColor.WARN_130,
  ThemeColor.SECONDARY_130,
  ThemeColor.ACCENT_150,
  ThemeColor.SECONDARY_200,
  ThemeColor.WARN_150,
  ThemeColor.SECONDARY_320,
  ThemeColor.SECONDARY_160,
  ThemeColor.SECONDARY_260,
  ThemeColor.SECONDARY_350,
];

/** Keys without a colour of their own take the next one of the palette. */
export function colorSeries(
  keys: Iterable<string>,
  theme: ChartMeta['theme'] = {},
): ReadonlyMap<string, ChartColors> {
  let used = 0;
  const toColors = (key: string): ChartColors => ({
    color: theme[key]?.color ?? seriesColors[used++ % seriesColors.length],
    border: theme[key]?.border,
  });
  return new Map([...new Set(keys)].map((key) => [key, toColors(key)]));
}

/** The largest total of a bar in all charts. */
export const maxTotal = (charts: readonly StackedChartData[]): number =>
  Math.max(
    0,
    ...charts.flatMap((chart) =>
      [...chart.values()].map((values) => sum(values.map(({ value }) => value))),
    ),
  );

export const sum = (values: readonly number[]): number =>
  values.reduce((total, value) => total + value, 0);

/** Returns a copy in which these charts are hidden, or shown again. */
export function toggleChartHidden(
  meta: ChartMeta | undefined,
  indexes: number | readonly number[],
): ChartMeta {
  const charts = [...(meta?.charts ?? [])];
  for (const index of [indexes].flat()) {
    charts[index] = { ...charts[index], hidden: !charts[index]?.hidden };
  }
  return { ...meta, charts };
}
