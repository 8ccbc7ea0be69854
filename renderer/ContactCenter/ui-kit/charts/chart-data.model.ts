import type { Type } from '@angular/core';
import { ThemeColor } from '@ui-kit/theme/theme-constants.model';

export type ChartVariant = 'pie' | 'vertical-stacked-bar' | 'stacked-normalized-bar';

/** One value of a bar. `group` is the key of the series that the value belongs to. */
export type ChartValue = { group: string; value: number };
/** The values of each bar. A map keeps the order of its keys, but a plain object sorts numeric keys. */
export type StackedChartData = ReadonlyMap<string, readonly ChartValue[]>;
export type PieChartData = ReadonlyMap<string, number>;

/** A line over the bars of a chart. `data` has a fraction from 0 to 1 for each bar. */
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
  /** The colours of each series or slice by its key. */
  theme?: Readonly<Record<string, ChartColors>>;
  text?: {
    color?: string;
    font?: { family?: string; size?: string; weight?: number };
    line?: { height?: string };
  };
  /**
   * Shows the details of a clicked bar in a popup. The component must extend `ChartEntityInfoDirective`.
   */
  entityInfoComponent?: Type<unknown>;
  /** Sorts the slices of a pie chart by their keys. */
  sortBy?: (a: string, b: string) => number;
  /** With "dynamic", a chart is as wide as its bars and labels need, and the board scrolls. */
  widthCalculation?: 'by-container' | 'dynamic';
};

/** The charts of a board from left to right. */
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
 * Returns the colours of each series or slice. A key without a colour in the theme gets the next colour
 * of the palette.
 */
export function colorSeries(
  keys: Iterable<string>,
  theme: ChartMeta['theme'] = {},
): ReadonlyMap<string, ChartColors> {
  let usedColorCount = 0;
  const toColors = (key: string): ChartColors => ({
    color: theme[key]?.color ?? seriesColors[usedColorCount++ % seriesColors.length],
    border: theme[key]?.border,
  });
  return new Map([...new Set(keys)].map((key) => [key, toColors(key)]));
}

/** Returns the total of the largest bar in all charts. */
export const maxTotal = (charts: readonly StackedChartData[]): number =>
  Math.max(
    0,
    ...charts.flatMap((chart) =>
      [...chart.values()].map((values) => sum(values.map(({ value }) => value))),
    ),
  );

export const sum = (values: readonly number[]): number =>
  values.reduce((total, value) => total + value, 0);

/** Returns a copy that shows the given charts if they were hidden, and hides them otherwise. */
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
