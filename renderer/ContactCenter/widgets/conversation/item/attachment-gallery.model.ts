/**
 * The arrangement of 1 to 10 images in a grid. "/" separates the rows of the grid. Each digit is
 * the index of the image that covers the cell.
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
/** The mosaic shows at most this many images. The full-screen gallery shows all of them. */
export const MAX_COUNT = layouts.length;

export const tileArea = (index: number): string => `tile-${index}`;

/** Returns the CSS value of `grid-template-areas` for a mosaic of `count` images. */
export function mosaicAreas(count: number): string {
  const rows = layouts[Math.min(count, MAX_COUNT) - 1]?.split(' / ') ?? [];
  return rows.map((row) => `"${row.replace(/\d/g, (tile) => tileArea(Number(tile)))}"`).join(' ');
}
