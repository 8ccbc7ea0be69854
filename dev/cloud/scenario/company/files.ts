/*
 * Provides sample attachments: small files built in memory, and pictures and a sound that are
 * referred to by path. `toFile` wraps generated content and measures it, while the entries with a
 * path state their size themselves. The PDF is assembled by hand, including the table of byte
 * offsets that readers use to find its objects.
 */
import { createZip } from '../../media/zip.ts';
import { type Attachment } from '../journal.ts';

/** Creates a PDF file with a single line of text. */
function createPdf(text: string): Buffer {
  // The text goes into a PDF string as it is, so it must not contain backslashes or unbalanced
  // parentheses. It must also be ASCII, because the lengths and offsets below count characters but
  // have to match bytes.
  const content = `BT /F1 18 Tf 72 720 Td (${text}) Tj ET`;
  // An object's number is its position plus 1, and references such as `2 0 R` rely on it.
  // Reordering the entries breaks them.
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
    '<< /Type /Page /Parent 2 0 R /MediaBox [0 0 612 792] /Contents 4 0 R /Resources << /Font << /F1 5 0 R >> >> >>',
    `<< /Length ${content.length} >>\nstream\n${content}\nendstream`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>',
  ];
  let file = '%PDF-1.4\n';
  // Each table row must be exactly 20 bytes long, so the space before the line break is required.
  let tableRows = '0000000000 65535 f \n';
  for (const [index, object] of objects.entries()) {
    // Must be read before the object is appended. The first object starts at 9, right after the
    // header line.
    const objectOffset = String(file.length).padStart(10, '0');
    tableRows += `${objectOffset} 00000 n \n`;
    file += `${index + 1} 0 obj\n${object}\nendobj\n`;
  }
  // The free entry for object 0 counts too, which makes 6 rows for 5 objects.
  const rowCount = objects.length + 1;
  const tableOffset = file.length;
  file += `xref\n0 ${rowCount}\n${tableRows}`;
  file += `trailer\n<< /Size ${rowCount} /Root 1 0 R >>\nstartxref\n${tableOffset}\n%%EOF\n`;
  return Buffer.from(file);
}

const toFile = (name: string, content: string | Buffer): Attachment => {
  // The size is taken from the bytes, since a string's length would differ for characters outside
  // ASCII.
  const bytes = Buffer.from(content);
  return { name, content: bytes, size: bytes.length };
};

export const invoice = toFile(
  'Invoice 2041.pdf',
  createPdf('Cedar & Finch, invoice 2041: $245.00'),
);

const notes = 'Two filters, 20 x 25 x 4\r\nOne thermostat, white\r\n';

/** One file for each file icon of the application, and two files of unknown types. */
export const files: Attachment[] = [
  toFile('Shopping list.txt', notes),
  { name: 'The noise.wav', content: 'sounds/service-call.wav', size: 173_138 },
  toFile('Contract.rtf', '{\\rtf1 Maintenance plan Gold, 12 months}'),
  toFile('Prices.csv', 'Part,Price\r\nFilter,24.90\r\nThermostat,129.00\r\n'),
  invoice,
  toFile('Photos of the attic.zip', createZip([{ name: 'list.txt', content: Buffer.from(notes) }])),
  toFile('Floor plan.dwg', 'AC1032'),
  toFile('README', notes),
];

const pictures = ['water-heater.png', 'thermostat.png', 'outdoor-unit.png'];

/**
 * Names stay distinct while the pictures repeat: index 3 is `IMG_2044.png` with the first picture
 * again and a size of 51,000.
 */
export const createPictures = (count: number): Attachment[] =>
  Array.from({ length: count }, (_, index) => ({
    name: `IMG_${2041 + index}.png`,
    content: `pictures/${pictures[index % pictures.length]}`,
    size: 48_000 + index * 1000,
  }));
