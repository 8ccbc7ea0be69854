/*
 * Packs files into one ZIP archive in memory. For each file, createZip writes a local header, the
 * name and the content, and collects a matching directory entry. The directory and its end record
 * follow after the last file, because they need the offsets and sizes of what came before.
 */
import { crc32 } from 'node:zlib';

type ZipFile = { name: string; content: Buffer };

const LOCAL_HEADER = 0x04034b50;
const DIRECTORY_HEADER = 0x02014b50;
const DIRECTORY_END = 0x06054b50;
const VERSION = 20;
const UTF8_NAMES = 0x800;
const NO_COMPRESSION = 0;
const MIDNIGHT = 0;
const JANUARY_1_1980 = 0x21;
const NO_EXTRA_FIELDS = 0;
const NO_COMMENT = 0;
const FIRST_DISK = 0;
const NO_ATTRIBUTES = 0;

/**
 * ZIP numbers are little-endian: 20 in two bytes becomes 14 00 in hex. A value that doesn't fit
 * the length throws, so uint16 limits an archive to 65,535 files.
 */
function toBytes(value: number, length: number): Buffer {
  const bytes = Buffer.alloc(length);
  bytes.writeUIntLE(value, 0, length);
  return bytes;
}
const uint16 = (value: number): Buffer => toBytes(value, 2);
const uint32 = (value: number): Buffer => toBytes(value, 4);

/** Creates a ZIP archive without compression, which wouldn't make pictures smaller anyway. */
export function createZip(files: ZipFile[]): Buffer {
  const entries: Buffer[] = [];
  const directoryEntries: Buffer[] = [];
  let offset = 0;
  for (const { name, content } of files) {
    const nameBytes = Buffer.from(name);
    const description = describeFile(nameBytes, content);
    const entry = Buffer.concat([uint32(LOCAL_HEADER), description, nameBytes, content]);
    entries.push(entry);
    directoryEntries.push(
      uint32(DIRECTORY_HEADER),
      uint16(VERSION),
      description,
      uint16(NO_COMMENT),
      uint16(FIRST_DISK),
      uint16(NO_ATTRIBUTES),
      uint32(NO_ATTRIBUTES),
      uint32(offset),
      nameBytes,
    );
    // A file's entry takes 4 + 26 bytes of header, plus name and content. After a 5-byte name and
    // 100 bytes of content, the next file starts at 135. After the loop, this is where the
    // directory starts.
    offset += entry.length;
  }
  const directory = Buffer.concat(directoryEntries);
  const directoryEnd = [
    uint32(DIRECTORY_END),
    uint16(FIRST_DISK),
    uint16(FIRST_DISK),
    uint16(files.length),
    uint16(files.length),
    uint32(directory.length),
    uint32(offset),
    uint16(NO_COMMENT),
  ];
  return Buffer.concat([...entries, directory, ...directoryEnd]);
}

/** Returns the fields that a ZIP archive contains twice: before the file and in the directory. */
function describeFile(nameBytes: Buffer, content: Buffer): Buffer {
  const compressedSize = content.length;
  return Buffer.concat([
    uint16(VERSION),
    uint16(UTF8_NAMES),
    uint16(NO_COMPRESSION),
    uint16(MIDNIGHT),
    uint16(JANUARY_1_1980),
    uint32(crc32(content)),
    uint32(compressedSize),
    uint32(content.length),
    uint16(nameBytes.length),
    uint16(NO_EXTRA_FIELDS),
  ]);
}
