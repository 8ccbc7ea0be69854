import { type StackedChartData, sum } from './chart-data.model';

const segmentGap = 8;
const borderWidth = 2;
const textPadding = 4;

/** One value in a bar. `start` and `length` are in px along the value axis. */
export type BarSegment = {
  entity: string;
  /** The index of the bar in its chart. */
  index: number;
  start: number;
  length: number;
  /** Undefined if the segment is too short for its label. */
  label?: { text: string; start: number };
};
export type BarSeries = { key: string; segments: readonly BarSegment[] };

type Options = {
  direction: 'up' | 'right';
  /** The length of the value axis in px. */
  length: number;
  /**
   * The value at the end of the axis. If undefined, every bar has full length and shows
   * percentages.
   */
  maxValue?: number;
  hasBorder?: (series: string) => boolean;
};

const round = (value: number): string => String(Math.round(value * 100) / 100);
/** Estimates the width of a label in px, assuming a 12 px font whose digits are 0.65 em wide. */
const textLength = (text: string): number => text.length * 12 * 0.65;

export const seriesOf = (chart: StackedChartData): string[] => [
  ...new Set([...chart.values()].flat().map(({ group }) => group)),
];

/** Computes where each value is drawn in its bar. The series have the same order in all bars. */
export function stackBars(
  chart: StackedChartData,
  { direction, length, maxValue, hasBorder = () => false }: Options,
): BarSeries[] {
  const series = seriesOf(chart).map((key) => ({ key, segments: [] as BarSegment[] }));
  [...chart].forEach(([entity, values], index) => {
    const byGroup = new Map(values.map(({ group, value }) => [group, value]));
    const total = sum([...byGroup.values()]);
    const scale = total ? length / (maxValue ?? total) : 0;
    let start = 0;
    let end = 0;
    for (const { key, segments } of series) {
      const value = byGroup.get(key);
      if (!value) continue;
      end += value * scale;
      const isLast = end >= length * 0.99;
      const availableLength = end - start - segmentGap * (direction === 'right' && isLast ? 2 : 1);
      if (availableLength > 0) {
        const border = hasBorder(key) ? borderWidth / 2 : 0;
        const text = maxValue === undefined ? `${round((value / total) * 100)}%` : round(value);
        const neededLength =
          Math.max(textLength(text), direction === 'up' ? 16 : 0) + 3 * textPadding;
        segments.push({
          entity,
          index,
          start: start + (direction === 'up' ? segmentGap / 2 : segmentGap) + border,
          length: Math.max(0, availableLength - border),
          label:
            neededLength < availableLength
              ? { text, start: start + segmentGap + textPadding }
              : undefined,
        });
      }
      // In a vertical bar, a segment that is too thin to be visible leaves no gap, because the next
      // segment starts in its place.
      if (availableLength > 0 || direction === 'right') start = end;
    }
  });
  return series;
}
