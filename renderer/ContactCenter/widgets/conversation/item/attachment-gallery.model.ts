/**
 * Rows of equal height with columns of equal width, for each number of images. A tile covers all
 * fields with its number.
 */
const layouts = [
  '0',
  '0 1',
  '0 1 / 0 2',
  '0 1 / 2 3',
  '0 0 1 1 / 2 2 3 4',
  '0 0 1 2 / 3 3 4 5',
  '0 0 1 2 / 0 0 3 4 / 0 0 5 6',
  '0 0 1 2 / 0 0 1 2 / 0 0 4 5 / 3 3 4 5 / 3 3 6 7 / 3 3 6 7',
  '0 0 1 2 / 0 0 1 2 / 0 0 5 6 / 3 4 5 6 / 3 4 7 8 / 3 4 7 8',
  '0 1 2 3 / 0 1 2 3 / 0 1 6 7 / 4 5 6 7 / 4 5 8 9 / 4 5 8 9',
];
/** Further images are shown only in the gallery. */
export const MAX_COUNT = layouts.length;

/** Returns the name of a tile's place in the grid. */
export const tileArea = (index: number): string => `tile-${index}`;

/** Returns the value of `grid-template-areas`. */
export function mosaicAreas(count: number): string {
  const rows = layouts[Math.min(count, MAX_COUNT) - 1]?.split(' / ') ?? [];
  return rows.map((row) => `"${row.replace(/\d/g, (tile) => tileArea(Number(tile)))}"`).join(' ');
}
