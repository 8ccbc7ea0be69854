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

/** Uses a binary search, because lists can have thousands of rows. */
function findFirstRowEndingBelow(rowEnds: readonly number[], position: number): number {
  let low = 0;
  let high = rowEnds.length;
  while (low < high) {
    const middle = Math.floor((low + high) / 2);
    const middleRowEnd = rowEnds[middle] ?? 0;
    if (middleRowEnd > position) high = middle;
    else low = middle + 1;
  }
  return low;
}

export function findRowWindow(rowEnds: readonly number[], top: number, bottom: number): RowWindow {
  const start = findFirstRowEndingBelow(rowEnds, top);
  const end = Math.min(rowEnds.length, findFirstRowEndingBelow(rowEnds, bottom) + 1);
  const heightBeforeStart = rowEnds[start - 1] ?? 0;
  const heightBeforeEnd = rowEnds[end - 1] ?? 0;
  const totalHeight = rowEnds.at(-1) ?? 0;
  return { start, end, above: heightBeforeStart, below: totalHeight - heightBeforeEnd };
}
