export type TextPiece = { link: boolean; value: string };

export const isDigits = (text: string): boolean => /^\d+$/.test(text);

/** Replaces the full-width characters of Asian input methods with ordinary ones. */
export const replaceFullWidthCharacters = (text: string): string =>
  text.replace(/[\uff01-\uff5e]/g, (wide) => String.fromCharCode(wide.charCodeAt(0) - 0xfee0));

export const joinFullName = (
  first: string | null | undefined,
  last: string | null | undefined,
  middle?: string | null,
): string => `${first ?? ''}${middle ? ` ${middle}` : ''} ${last ?? ''}`.trim();

const links = /https?:\/\/[\p{L}\p{N}\-._~:/?#@!$&()*+,;=%]+/gu;

export function splitLinks(text: string): TextPiece[] {
  const pieces: TextPiece[] = [];
  let lastLinkEnd = 0;
  for (const { 0: address, index: linkStart } of text.matchAll(links)) {
    pieces.push({ link: false, value: text.slice(lastLinkEnd, linkStart) });
    pieces.push({ link: true, value: encodeAddress(address) });
    lastLinkEnd = linkStart + address.length;
  }
  const hasLinks = pieces.length > 0;
  if (!hasLinks) return [{ link: false, value: text }];
  pieces.push({ link: false, value: text.slice(lastLinkEnd) });
  return pieces.filter(({ value }) => value !== '');
}

/** Encodes a URL without encoding existing escapes again. */
const encodeAddress = (address: string) => encodeURI(address).replace(/%25([\da-f]{2})/gi, '%$1');

/**
 * Encodes the address, so that it can't add recipients or text to the e-mail. Open the link with
 * the target "_blank". Otherwise, a webmail program would replace this page.
 */
export const toMailLink = (email: string): string =>
  `mailto:${encodeURIComponent(email).replaceAll('%40', '@')}`;

/**
 * Combines the user's text with the stored text, which a colleague may have changed in the meantime.
 * `openedText` is the text that the user started from. If the user has only added something to it, only the
 * addition is appended to the stored text.
 */
export function mergeTexts(storedText: string, openedText: string, typedText: string): string {
  if (storedText === openedText) return typedText;
  const hasOnlyAddedText =
    typedText.startsWith(openedText) && !isInsideWord(typedText, openedText.length);
  const newText = hasOnlyAddedText ? typedText.slice(openedText.length) : typedText;
  const paragraphs = [storedText, newText.trim()].filter((text) => text !== '');
  return paragraphs.join('\n');
}

/** Returns whether there is a letter or digit on both sides of the position. */
const isInsideWord = (text: string, position: number): boolean =>
  /^[\p{L}\p{N}]{2}$/u.test(text.slice(position - 1, position + 1));

/** Text that the user has saved, and the stored text that it was meant to replace. */
export type SentText = { text: string; previous: string };

/**
 * Returns the stored text as it was before the user's own saves. The responses to these saves were
 * lost, so the stored text may or may not contain them. Compares only whole lines, because short
 * text such as "ok" may also occur in a colleague's words.
 */
export function removeSentTexts(storedText: string, sentTexts: readonly SentText[]): string {
  const isStored = ({ text, previous }: SentText) =>
    storedText === text || (containsLines(storedText, text) && !containsLines(previous, text));
  const [longestSentText] = sentTexts
    .filter(isStored)
    .sort((left, right) => right.text.length - left.text.length);
  if (!longestSentText) return storedText;
  // If several of the sent texts were stored, the longest one contains the others.
  const { text, previous } = longestSentText;
  const start = findLines(storedText, text);
  const end = start + text.length;
  return storedText.slice(0, start) + previous + storedText.slice(end);
}

const containsLines = (text: string, lines: string): boolean => findLines(text, lines) >= 0;

/** Returns the position at which the text contains these lines, or -1. */
const findLines = (text: string, lines: string): number => `\n${text}\n`.indexOf(`\n${lines}\n`);
