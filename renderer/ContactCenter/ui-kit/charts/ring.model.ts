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
  totalSize: number;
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
  const totalSize = Math.min(40, Math.floor(0.25 * diameter));
  const textWidth = Math.max(String(total).length * totalSize * 0.6, totalSize);
  const outer = diameter / 2;
  const inner = Math.min(
    textWidth / 2 + limit(0.07 * diameter, { min: 11, max: 24 }),
    outer - labelHeight / 2,
  );

  const toPath = arc<Pick<PieArcDatum<unknown>, 'startAngle' | 'endAngle' | 'padAngle'>>()
    .innerRadius(inner)
    .outerRadius(outer);
  const toSlices = pie<[string, number]>()
    .value(([, value]) => value)
    .padAngle(gapAngle)
    .sort(([a], [b]) => sortBy?.(a, b) ?? 0);

  const slices = toSlices([...chart]).map((slice): RingSlice => {
    const [key, value] = slice.data;
    const label = placeLabel(slice, inner, outer);
    return { key, value, path: toPath(slice) ?? '', label };
  });
  const fullCircle = { startAngle: 0, endAngle: 2 * Math.PI, padAngle: 0 };
  return {
    diameter,
    total,
    totalSize,
    slices: total ? slices : [],
    emptyPath: toPath(fullCircle) ?? '',
  };
}

/** Puts the label in the middle of a narrow slice, but at the start of a wide one. */
function placeLabel(
  { startAngle, endAngle }: PieArcDatum<unknown>,
  inner: number,
  outer: number,
): Point | undefined {
  const span = endAngle - startAngle;
  if (span <= minLabelAngle) return undefined;
  const angle = startAngle + Math.min(span / 2, minLabelAngle) - Math.PI / 2;
  const thickness = outer - inner;
  const radius = inner + thickness / (thickness < 1.5 * labelHeight ? 2 : 1.5);
  return { x: radius * Math.cos(angle), y: radius * Math.sin(angle) };
}
