/** Reads the rows of a CSV text. Quoted cells may contain commas, quotes and line breaks. */
export function parseCsv(text: string, maxRows = Infinity): string[][] {
  const rows: string[][] = [];
  let row: string[] = [];
  // Matches one cell and the comma, line break or end of the text after it.
  const cell = /("(?:[^"]|"")*"|[^,\r\n]*)(,|\r?\n|$)/y;
  const source = text.replace(/^\uFEFF/, '');
  while (cell.lastIndex < source.length && rows.length < maxRows) {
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
