import { type StackedChartData, sum } from './chart-data.model';

const segmentGap = 8;
export const borderWidth = 2;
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
const estimateTextWidth = (text: string): number => text.length * 12 * 0.65;

export const seriesOf = (chart: StackedChartData): string[] => [
  ...new Set([...chart.values()].flat().map(({ group }) => group)),
];

/**
 * Returns the total length of the gaps around a segment. The last segment of a horizontal bar has a
 * second gap at its end.
 */
function getGapLength(segmentEnd: number, { direction, length: axisLength }: Options): number {
  const isLastSegment = segmentEnd >= axisLength * 0.99;
  return direction === 'right' && isLastSegment ? 2 * segmentGap : segmentGap;
}

function placeSegment(
  start: number,
  visibleLength: number,
  text: string,
  { isVertical, hasBorder }: { isVertical: boolean; hasBorder: boolean },
): Pick<BarSegment, 'start' | 'length' | 'label'> {
  const gapBefore = isVertical ? segmentGap / 2 : segmentGap;
  const borderInset = hasBorder ? borderWidth / 2 : 0;
  const minTextWidth = isVertical ? 16 : 0;
  const textWidth = Math.max(estimateTextWidth(text), minTextWidth);
  const hasSpaceForText = textWidth + 3 * textPadding < visibleLength;
  return {
    start: start + gapBefore + borderInset,
    length: Math.max(0, visibleLength - borderInset),
    label: hasSpaceForText ? { text, start: start + segmentGap + textPadding } : undefined,
  };
}

/** Computes where each value is drawn in its bar. The series have the same order in all bars. */
export function stackBars(chart: StackedChartData, options: Options): BarSeries[] {
  const { length: axisLength, maxValue } = options;
  const isVertical = options.direction === 'up';
  const showsPercentages = maxValue === undefined;
  const series = seriesOf(chart).map((key) => ({ key, segments: [] as BarSegment[] }));
  for (const [index, [entity, values]] of [...chart].entries()) {
    const valueBySeries = new Map(values.map(({ group, value }) => [group, value]));
    const total = sum([...valueBySeries.values()]);
    const valueAtAxisEnd = maxValue ?? total;
    const pxPerUnit = total ? axisLength / valueAtAxisEnd : 0;
    let segmentStart = 0;
    let segmentEnd = 0;
    for (const { key, segments } of series) {
      const value = valueBySeries.get(key);
      if (!value) continue;
      segmentEnd += value * pxPerUnit;
      const visibleLength = segmentEnd - segmentStart - getGapLength(segmentEnd, options);
      const isVisible = visibleLength > 0;
      if (isVisible) {
        const text = showsPercentages ? `${round((value / total) * 100)}%` : round(value);
        const hasBorder = !!options.hasBorder?.(key);
        const place = placeSegment(segmentStart, visibleLength, text, { isVertical, hasBorder });
        segments.push({ entity, index, ...place });
      }
      // In a vertical bar, the next segment takes the place of a segment that is too thin to be
      // visible.
      const isReplacedByNextSegment = isVertical && !isVisible;
      if (!isReplacedByNextSegment) segmentStart = segmentEnd;
    }
  }
  return series;
}
