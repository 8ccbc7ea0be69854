import type { Type } from '@angular/core';
import { ThemeColor } from '@ui-kit/theme/theme-constants.model';

export type ChartVariant = 'pie' | 'vertical-stacked-bar' | 'stacked-normalized-bar';

/** One value in a bar. `group` is the key of the series that the value belongs to. */
export type ChartValue = { group: string; value: number };
/** Maps the key of each bar to the bar's values. A plain object would reorder numeric keys. */
export type StackedChartData = ReadonlyMap<string, readonly ChartValue[]>;
export type PieChartData = ReadonlyMap<string, number>;

/**
 * A line drawn over the bars of a chart. `data` maps the key of each bar to the height of the line
 * there, from 0 (bottom of the chart) to 1 (top).
 */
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

/** The label of a bar. The size of the label is in px. */
export type ChartAxisEntity = {
  label: string;
  icon?: { component: Type<unknown>; inputs?: Record<string, unknown> };
  size?: { width?: number; height?: number };
};

export type ChartColors = { color?: string; border?: string };

export type ChartMeta = {
  charts?: readonly (ChartDescriptor | undefined)[];
  axis?: { entities?: Readonly<Record<string, ChartAxisEntity>> };
  /** The maximum thickness of a bar in px. */
  entity?: { size?: number };
  /** Maps the key of a series or slice to its colours. */
  theme?: Readonly<Record<string, ChartColors>>;
  text?: {
    color?: string;
    font?: { family?: string; size?: string; weight?: number };
    line?: { height?: string };
  };
  /**
   * The component that shows the details of a clicked bar in a popup. Must extend
   * `ChartEntityInfoDirective`.
   */
  entityInfoComponent?: Type<unknown>;
  /** Compares two keys to sort the slices of a pie chart. */
  sortBy?: (a: string, b: string) => number;
  /**
   * By default, the charts share the width of the board equally. With "dynamic", each chart is as
   * wide as its bars and labels need, and the board scrolls.
   */
  widthCalculation?: 'by-container' | 'dynamic';
};

/** The data of a chart board. `self` contains the charts from left to right. */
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

/**
 * Returns the colours of each series or slice. Keys without a colour in the theme get the next
 * colour from the palette.
 */
export function colorSeries(
  keys: Iterable<string>,
  theme: ChartMeta['theme'] = {},
): ReadonlyMap<string, ChartColors> {
  const colorsByKey = new Map<string, ChartColors>();
  let usedPaletteColors = 0;
  for (const key of new Set(keys)) {
    let color = theme[key]?.color;
    if (color === undefined) {
      color = seriesColors[usedPaletteColors % seriesColors.length];
      usedPaletteColors += 1;
    }
    colorsByKey.set(key, { color, border: theme[key]?.border });
  }
  return colorsByKey;
}

/** Returns the total of the highest bar in all charts. */
export const maxTotal = (charts: readonly StackedChartData[]): number =>
  Math.max(
    0,
    ...charts.flatMap((chart) =>
      [...chart.values()].map((values) => sum(values.map(({ value }) => value))),
    ),
  );

export const sum = (values: readonly number[]): number =>
  values.reduce((total, value) => total + value, 0);

/** Returns a copy of `meta` in which the given charts are hidden, or shown if they were hidden. */
export function toggleChartHidden(
  meta: ChartMeta | undefined,
  indexes: number | readonly number[],
): ChartMeta {
  const charts = [...(meta?.charts ?? [])];
  const toggledIndexes = typeof indexes === 'number' ? [indexes] : indexes;
  for (const index of toggledIndexes) {
    charts[index] = { ...charts[index], hidden: !charts[index]?.hidden };
  }
  return { ...meta, charts };
}
