/**
 * A row that has moved by more than this number of places counts as removed. Without this limit,
 * searching for a removed row would take longer in longer lists.
 */
const LONGEST_MOVE = 200;

/** Returns how many places a row has moved, or null if it was removed. */
export function findMove<Row>(
  rows: readonly Row[],
  formerIndex: number,
  isSameRow: (row: Row) => boolean,
): number | null {
  const isRowAt = (index: number) => {
    const row = rows[index];
    return row !== undefined && isSameRow(row);
  };
  for (let distance = 0; distance <= LONGEST_MOVE; distance += 1) {
    if (isRowAt(formerIndex + distance)) return distance;
    if (isRowAt(formerIndex - distance)) return -distance;
  }
  return null;
}
