import { limit } from '@core/utils/number-utils.model';
import { arc, pie, type PieArcDatum } from 'd3-shape';
import { type PieChartData, sum } from './chart-data.model';

export const minRingHeight = 95;
/** Slices with a smaller angle get no label. All angles are in radians. */
const minLabelAngle = 0.26;
const gapAngle = 0.03;
const labelHeight = 24;

type Point = { x: number; y: number };
export type RingSlice = { key: string; value: number; path: string; label?: Point };
export type Ring = {
  diameter: number;
  total: number;
  /** The font size in px of the total, which is shown in the middle of the ring. */
  totalFontSize: number;
  /** Empty when all values are 0. */
  slices: RingSlice[];
  emptyPath: string;
};

/** Returns the shapes of a ring chart around the point (0, 0). Null if the ring is too small. */
export function createRing(
  chart: PieChartData,
  diameter: number,
  sortBy?: (a: string, b: string) => number,
): Ring | null {
  if (diameter < minRingHeight) return null;
  const total = sum([...chart.values()]);
  const totalFontSize = Math.min(40, Math.floor(0.25 * diameter));
  const outerRadius = diameter / 2;
  const totalWidth = estimateTextWidth(String(total), totalFontSize);
  const spaceAroundTotal = limit(0.07 * diameter, { min: 11, max: 24 });
  const maxInnerRadius = outerRadius - labelHeight / 2;
  const innerRadius = Math.min(totalWidth / 2 + spaceAroundTotal, maxInnerRadius);

  const toPath = arc<Pick<PieArcDatum<unknown>, 'startAngle' | 'endAngle' | 'padAngle'>>()
    .innerRadius(innerRadius)
    .outerRadius(outerRadius);
  const toSlices = pie<[string, number]>()
    .value(([, value]) => value)
    .padAngle(gapAngle)
    .sort(([keyA], [keyB]) => sortBy?.(keyA, keyB) ?? 0);

  const slices = toSlices([...chart]).map((slice): RingSlice => {
    const [key, value] = slice.data;
    const label = placeLabel(slice, innerRadius, outerRadius);
    return { key, value, path: toPath(slice) ?? '', label };
  });
  const fullCircle = { startAngle: 0, endAngle: 2 * Math.PI, padAngle: 0 };
  return {
    diameter,
    total,
    totalFontSize,
    slices: total ? slices : [],
    emptyPath: toPath(fullCircle) ?? '',
  };
}

/** Assumes that a digit is 0.6 em wide. */
const estimateTextWidth = (digits: string, fontSize: number): number =>
  Math.max(digits.length * fontSize * 0.6, fontSize);

/** Puts the label in the middle of a narrow slice, but near the start of a wide slice. */
function placeLabel(
  { startAngle, endAngle }: PieArcDatum<unknown>,
  innerRadius: number,
  outerRadius: number,
): Point | undefined {
  const sliceAngle = endAngle - startAngle;
  if (sliceAngle <= minLabelAngle) return undefined;
  const middleOfSlice = sliceAngle / 2;
  const angleFromTop = startAngle + Math.min(middleOfSlice, minLabelAngle);
  const angleFromRight = angleFromTop - Math.PI / 2;
  const ringThickness = outerRadius - innerRadius;
  const isThinRing = ringThickness < 1.5 * labelHeight;
  const middleOfRing = ringThickness / 2;
  const twoThirdsOfRing = ringThickness / 1.5;
  const labelRadius = innerRadius + (isThinRing ? middleOfRing : twoThirdsOfRing);
  return { x: labelRadius * Math.cos(angleFromRight), y: labelRadius * Math.sin(angleFromRight) };
}
