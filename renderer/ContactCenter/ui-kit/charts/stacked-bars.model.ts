import { type StackedChartData, sum } from './chart-data.model';

/** Between two segments of a bar, in px. */
const segmentGap = 8;
const borderWidth = 2;
const textPadding = 4;

/** A segment along the value axis, in px from the zero line. */
export type BarSegment = {
  entity: string;
  /** The place of the bar on the other axis. */
  index: number;
  start: number;
  length: number;
  /** Missing where the segment has no room for it. */
  label?: { text: string; start: number };
};
export type BarSeries = { key: string; segments: readonly BarSegment[] };

type Options = {
  direction: 'up' | 'right';
  /** The length of the value axis in px. */
  length: number;
  /** The value at the end of the axis. Without it each bar is 100 % long. */
  maxValue?: number;
  hasBorder?: (series: string) => boolean;
};

const round = (value: number): string => String(Math.round(value * 100) / 100);
/** The digits of the label's font are 0.65 em wide. */
const textLength = (text: string): number => text.length * 12 * 0.65;

export const seriesOf = (chart: StackedChartData): string[] => [
  ...new Set([...chart.values()].flat().map(({ group }) => group)),
];

/** Stacks the values of each bar in the order in which the series appear first. */
export function stackBars(
  chart: StackedChartData,
  { direction, length, maxValue, hasBorder = () => false }: Options,
): BarSeries[] {
  const series = seriesOf(chart).map((key) => ({ key, segments: [] as BarSegment[] }));
  [...chart].forEach(([entity, values], index) => {
    const byGroup = new Map(values.map(({ group, value }) => [group, value]));
    const total = sum([...byGroup.values()]);
    const scale = total ? length / (maxValue ?? total) : 0;
    let from = 0;
    let to = 0;
    for (const { key, segments } of series) {
      const value = byGroup.get(key);
      if (!value) continue;
      to += value * scale;
      const isLast = to >= length * 0.99;
      const room = to - from - segmentGap * (direction === 'right' && isLast ? 2 : 1);
      if (room > 0) {
        const border = hasBorder(key) ? borderWidth / 2 : 0;
        const text = maxValue === undefined ? `${round((value / total) * 100)}%` : round(value);
        const needed = Math.max(textLength(text), direction === 'up' ? 16 : 0) + 3 * textPadding;
        segments.push({
          entity,
          index,
          start: from + (direction === 'up' ? segmentGap / 2 : segmentGap) + border,
          length: Math.max(0, room - border),
          label: needed < room ? { text, start: from + segmentGap + textPadding } : undefined,
        });
      }
      // Above a segment too thin to be seen the next one takes its place, so that no hole remains.
      if (room > 0 || direction === 'right') from = to;
    }
  });
  return series;
}
