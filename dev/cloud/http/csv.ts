/** Reads comma-separated rows; quoted cells may hold commas, quotes and line breaks. */
export function parseCsv(text: string, mostRows = Infinity): string[][] {
  const rows: string[][] = [];
  let row: string[] = [];
  // Each step takes one cell and what ends it.
  const cell = /("(?:[^"]|"")*"|[^,\r\n]*)(,|\r?\n|$)/y;
  const source = text.replace(/^\uFEFF/, '');
  while (cell.lastIndex < source.length && rows.length < mostRows) {
    const [, content = '', end] = cell.exec(source) ?? [];
    if (end === undefined) throw new SyntaxError('A quote is left open');
    row.push(content.startsWith('"') ? content.slice(1, -1).replaceAll('""', '"') : content.trim());
    if (end === ',' && cell.lastIndex < source.length) continue;
    rows.push(row);
    row = [];
  }
  return rows.filter((cells) => cells.some((content) => content !== ''));
}

const toCell = (content: string): string =>
  /[",\r\n]/.test(content) ? `"${content.replaceAll('"', '""')}"` : content;

export const toCsv = (rows: string[][]): string =>
  rows.map((cells) => `${cells.map(toCell).join(',')}\r\n`).join('');
