/** Farther away, a row is taken for gone: the search must not cost more in a longer list. */
const LONGEST_MOVE = 200;

/** Returns by how many rows the row with the key has moved, or null if it is gone. */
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
