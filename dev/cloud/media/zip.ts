import { crc32 } from 'node:zlib';

type ZipFile = { name: string; content: Buffer };

const LOCAL_HEADER = 0x04034b50;
const DIRECTORY_HEADER = 0x02014b50;
const DIRECTORY_END = 0x06054b50;
const UTF8_NAMES = 0x800;

const numbers = (...parts: [value: number, bytes: 2 | 4][]): Buffer =>
  Buffer.concat(
    parts.map(([value, bytes]) => {
      const part = Buffer.alloc(bytes);
      part.writeUIntLE(value, 0, bytes);
      return part;
    }),
  );

/** Creates a ZIP archive without compression, which wouldn't make pictures smaller anyway. */
export function createZip(files: ZipFile[]): Buffer {
  const bodies: Buffer[] = [];
  const directory: Buffer[] = [];
  let offset = 0;
  for (const { name, content } of files) {
    const nameBytes = Buffer.from(name);
    // Version, flags, method, time, date, checksum, both sizes, lengths of name and extras.
    const fileFields = numbers(
      [20, 2],
      [UTF8_NAMES, 2],
      [0, 2],
      [0, 2],
      [0x21, 2],
      [crc32(content), 4],
      [content.length, 4],
      [content.length, 4],
      [nameBytes.length, 2],
      [0, 2],
    );
    const body = Buffer.concat([numbers([LOCAL_HEADER, 4]), fileFields, nameBytes, content]);
    const place = numbers([0, 2], [0, 2], [0, 2], [0, 4], [offset, 4]);
    directory.push(numbers([DIRECTORY_HEADER, 4], [20, 2]), fileFields, place, nameBytes);
    bodies.push(body);
    offset += body.length;
  }
  const entries = Buffer.concat(directory);
  const end = numbers(
    [DIRECTORY_END, 4],
    [0, 2],
    [0, 2],
    [files.length, 2],
    [files.length, 2],
    [entries.length, 4],
    [offset, 4],
    [0, 2],
  );
  return Buffer.concat([...bodies, entries, end]);
}
