/** Returns the rows of a CSV file. Quoted cells may contain commas, quotes and line breaks. */
export function parseCsv(text: string, maxRows = Infinity): string[][] {
  const rows: string[][] = [];
  let row: string[] = [];
  // Matches a cell together with the comma, line break or end of the text that follows the cell.
  const cellPattern = /("(?:[^"]|"")*"|[^,\r\n]*)(,|\r?\n|$)/y;
  const source = text.replace(/^\uFEFF/, '');
  while (cellPattern.lastIndex < source.length && rows.length < maxRows) {
    const [, cell = '', separator] = cellPattern.exec(source) ?? [];
    if (separator === undefined) throw new SyntaxError('A quote is left open');
    row.push(cell.startsWith('"') ? removeQuotes(cell) : cell.trim());
    const isRowComplete = separator !== ',' || cellPattern.lastIndex === source.length;
    if (isRowComplete) {
      rows.push(row);
      row = [];
    }
  }
  return rows.filter((cells) => cells.some((cell) => cell !== ''));
}

const removeQuotes = (cell: string): string => cell.slice(1, -1).replaceAll('""', '"');

const toCell = (content: string): string =>
  /[",\r\n]/.test(content) ? `"${content.replaceAll('"', '""')}"` : content;

export const toCsv = (rows: string[][]): string =>
  rows.map((cells) => `${cells.map(toCell).join(',')}\r\n`).join('');
