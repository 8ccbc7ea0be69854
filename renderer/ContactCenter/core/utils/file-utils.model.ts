/**
 * Holds the lists of accepted file extensions and the helpers that check files and describe them
 * to the user. The lists contain lower-case extensions without a dot, and the helpers convert
 * names to lower case before they compare them. Names are shortened so that their extension stays
 * readable.
 */
export const IMAGE_EXTENSIONS = ['jpg', 'jpeg', 'png', 'bmp'];

/** The file types that can be sent from a business number, unless it is toll-free. */
export const ATTACHMENT_EXTENSIONS = [
  ...IMAGE_EXTENSIONS,
  ...['csv', 'txt', 'rtf', 'pdf', '3gp', 'mp4', 'flv', 'mov', 'mp3', 'wav'],
  ...['vcf', 'vcard', 'zip', 'gif', 'tif', 'tiff'],
];
export const TOLL_FREE_ATTACHMENT_EXTENSIONS = ['jpeg', 'png', 'gif', 'bmp', 'mp4', 'wav', 'txt'];

export type FileValidationError = 'format' | 'size';
/**
 * `validateFile` needs the extensions in lower case and without a dot. A file of exactly
 * `maxSizeBytes` is refused.
 */
export type FileRules = { allowedExtensions: readonly string[]; maxSizeBytes: number };

/** Returns the value of a file input's `accept` attribute. */
export const extensionsText = (extensions: readonly string[]): string =>
  extensions.map((extension) => `.${extension}`).join(', ');

/**
 * Takes only what follows the last dot, so "archive.tar.gz" gives "gz". Without a dot, the result
 * is "".
 */
export const fileExtension = (name: string | null | undefined): string =>
  name?.match(/\.([^.]*)$/)?.[1]?.toLowerCase() ?? '';

/**
 * `endLength` must be above 0, because `slice(-0)` would return the whole text.
 */
const replaceMiddle = (text: string, startLength: number, endLength: number): string =>
  `${text.slice(0, startLength)}…${text.slice(-endLength)}`;

/** Leaves out the middle of a long name, as in "Invoice of the t…er.pdf". */
export function shortenFileName(name: string | null | undefined, maxLength = 25): string {
  if (!name) return 'Unknown file';
  if (name.length <= maxLength) return name;
  const extension = fileExtension(name);
  const visibleLettersAtEnd = 2;
  if (!extension) return replaceMiddle(name, 16, visibleLettersAtEnd);
  // For "pdf", this is 2 + 1 + 3 = 6.
  const endLength = visibleLettersAtEnd + '.'.length + extension.length;
  // With a limit of 25 and an end of 6, 16 characters remain. `Math.max` keeps one letter at the
  // start when a long extension leaves no room.
  const startLength = Math.max(1, maxLength - '...'.length - endLength);
  return replaceMiddle(name, startLength, endLength);
}

export const isImageFile = (name: string | null | undefined): boolean =>
  [...IMAGE_EXTENSIONS, 'gif'].includes(fileExtension(name));

/**
 * Must stay sorted from large to small, because the first unit that is exceeded is used.
 */
const sizeUnits = [
  [1e12, 'TB'],
  [1e9, 'GB'],
  [1e6, 'MB'],
  [1e3, 'KB'],
] as const;

export function formatFileSize(bytes: number): string {
  const [unit, name] = sizeUnits.find(([unit]) => bytes > unit) ?? [1, 'B'];
  // Rounds to one decimal: 1,550,000 bytes are 1.55 MB, then 15.5, rounded to 16 and shown as "1.6
  // MB".
  return `${Math.round((bytes / unit) * 10) / 10} ${name}`;
}

export function validateFile(
  { name, size }: Pick<File, 'name' | 'size'>,
  { allowedExtensions, maxSizeBytes }: FileRules,
): FileValidationError | undefined {
  const extension = name.toLowerCase().split('.').at(-1) ?? '';
  if (!allowedExtensions.includes(extension)) return 'format';
  const isTooLarge = size >= maxSizeBytes;
  return isTooLarge ? 'size' : undefined;
}
