import { fileExtension, formatFileSize, isImageFile, validateFile } from './file-utils.model';

it.each([
  [0, '0 B'],
  [1000, '1000 B'],
  [1001, '1 KB'],
  [1_550_000, '1.6 MB'],
  [2e12, '2 TB'],
])('shows %i bytes as %s', (bytes, text) => expect(formatFileSize(bytes)).toBe(text));

it.each([
  ['photo.PNG', 'png', true],
  ['archive.tar.gz', 'gz', false],
  ['archive', '', false],
  [undefined, '', false],
])('reads the extension of %s', (name, extension, isImage) => {
  expect(fileExtension(name)).toBe(extension);
  expect(isImageFile(name)).toBe(isImage);
});

it.each([
  ['photo.PNG', 99, undefined],
  ['photo.png', 100, 'size'],
  ['archive', 100, 'format'],
])('checks the file %s of %i bytes', (name, size, error) =>
  expect(validateFile({ name, size }, { allowedExtensions: ['png'], maxSizeBytes: 100 })).toBe(
    error,
  ),
);
