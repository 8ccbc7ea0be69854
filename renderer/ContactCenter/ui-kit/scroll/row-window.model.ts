/**
 * The rows from `start` up to, but not including, `end` are rendered. `above` and `below` are the
 * total heights in px of the rows before and after them.
 */
export type RowWindow = { start: number; end: number; above: number; below: number };

/** Returns the distance of each row's bottom edge from the top of the list. */
export function addHeights(heights: readonly number[]): number[] {
  let end = 0;
  return heights.map((height) => (end += height));
}

/** Returns the index of the first row that ends below the position. */
function findRow(ends: readonly number[], position: number): number {
  let [first, last] = [0, ends.length];
  while (first < last) {
    const middle = (first + last) >> 1;
    if ((ends[middle] ?? 0) > position) last = middle;
    else first = middle + 1;
  }
  return first;
}

export function findRowWindow(ends: readonly number[], top: number, bottom: number): RowWindow {
  const start = findRow(ends, top);
  const end = Math.min(ends.length, findRow(ends, bottom) + 1);
  const above = ends[start - 1] ?? 0;
  const total = ends.at(-1) ?? 0;
  return { start, end, above, below: total - (ends[end - 1] ?? 0) };
}
