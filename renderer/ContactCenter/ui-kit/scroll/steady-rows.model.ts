/**
 * A row that has moved farther counts as removed, so that the search doesn't take longer in a longer list.
 */
const LONGEST_MOVE = 200;

/** Returns by how many places a row has moved, or null if it was removed. */
export function findMove<Row>(
  rows: readonly Row[],
  formerIndex: number,
  isSameRow: (row: Row) => boolean,
): number | null {
  const isAt = (index: number) => {
    const row = rows[index];
    return row !== undefined && isSameRow(row);
  };
  for (let move = 0; move <= LONGEST_MOVE; move += 1) {
    if (isAt(formerIndex + move)) return move;
    if (isAt(formerIndex - move)) return -move;
  }
  return null;
}
