/*
 * Checks the file helpers with names and sizes at the edges of their rules: no extension, capital
 * letters, and values exactly at a limit.
 */
import {
  fileExtension,
  formatFileSize,
  isImageFile,
  shortenFileName,
  validateFile,
} from './file-utils.model';

// 1000 bytes are not yet a kilobyte, because a unit is used only above its own size.
it.each([
  [0, '0 B'],
  [1000, '1000 B'],
  [1001, '1 KB'],
  [1_550_000, '1.6 MB'],
  [2e12, '2 TB'],
])('formats %i bytes as %s', (bytes, text) => expect(formatFileSize(bytes)).toBe(text));

it.each([
  ['photo.PNG', 'png', true],
  ['archive.tar.gz', 'gz', false],
  ['archive', '', false],
  [undefined, '', false],
])('reads the extension of %s', (name, extension, isImage) => {
  expect(fileExtension(name)).toBe(extension);
  expect(isImageFile(name)).toBe(isImage);
});

// The size limit itself is already too large. "archive" breaks both rules, but only the format is
// reported.
it.each([
  ['photo.PNG', 99, undefined],
  ['photo.png', 100, 'size'],
  ['archive', 100, 'format'],
])('validates the file %s with %i bytes', (name, size, error) =>
  expect(validateFile({ name, size }, { allowedExtensions: ['png'], maxSizeBytes: 100 })).toBe(
    error,
  ),
);

// With 25 characters, 16 remain at the start, and with 20 only 11. A very long extension is kept
// whole, after one letter from the start.
it.each([
  [undefined, undefined, 'Unknown file'],
  ['exactly-25-characters.PDF', undefined, 'exactly-25-characters.PDF'],
  ['Invoice of the third quarter.PDF', undefined, 'Invoice of the t…er.PDF'],
  ['Invoice of the third quarter.PDF', 20, 'Invoice of …er.PDF'],
  ['A long name that has no extension', undefined, 'A long name that…on'],
  ['abc.an-extension-that-leaves-no-room', 20, 'a…bc.an-extension-that-leaves-no-room'],
])('shortens the file name %s to %s characters', (name, maxLength, shown) =>
  expect(shortenFileName(name, maxLength)).toBe(shown),
);
