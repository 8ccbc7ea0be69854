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
 * the target "_blank", because a webmail site would otherwise replace this page.
 */
export const toMailLink = (email: string): string =>
  `mailto:${encodeURIComponent(email).replaceAll('%40', '@')}`;

/**
 * Returns the text to save after the user's edit. If a colleague has changed the stored text since
 * the edit began, the user's text is appended to the colleague's text instead of replacing it.
 */
export function mergeTexts(storedText: string, textBeforeEdit: string, typedText: string): string {
  const hasColleagueChangedText = storedText !== textBeforeEdit;
  if (!hasColleagueChangedText) return typedText;
  const hasUserOnlyAddedText =
    typedText.startsWith(textBeforeEdit) && !isInsideWord(typedText, textBeforeEdit.length);
  const textToAppend = hasUserOnlyAddedText ? typedText.slice(textBeforeEdit.length) : typedText;
  const paragraphs = [storedText, textToAppend.trim()].filter((text) => text !== '');
  return paragraphs.join('\n');
}

/** Returns whether there is a letter or digit on both sides of the position. */
const isInsideWord = (text: string, position: number): boolean =>
  /^[\p{L}\p{N}]{2}$/u.test(text.slice(position - 1, position + 1));

/** `text` is the user's new text. `previous` is the stored text that `text` replaces. */
export type SentText = { text: string; previous: string };

/**
 * Returns the stored text without the user's own unconfirmed saves, so that only the colleagues'
 * text is left. Compares whole lines, because a short text such as "ok" may be part of a
 * colleague's sentence.
 */
export function removeSentTexts(storedText: string, sentTexts: readonly SentText[]): string {
  const hasBeenSaved = ({ text, previous: textBeforeSave }: SentText) => {
    if (storedText === text) return true;
    const wasThereBefore = containsLines(textBeforeSave, text);
    return !wasThereBefore && containsLines(storedText, text);
  };
  const [longestSavedText] = sentTexts
    .filter(hasBeenSaved)
    .sort((left, right) => right.text.length - left.text.length);
  if (!longestSavedText) return storedText;
  // Removing the longest text is enough, because it contains the shorter ones.
  const { text: savedText, previous: textBeforeSave } = longestSavedText;
  const start = findLines(storedText, savedText);
  const end = start + savedText.length;
  return storedText.slice(0, start) + textBeforeSave + storedText.slice(end);
}

const containsLines = (text: string, lines: string): boolean => findLines(text, lines) >= 0;

/** Returns the index of `lines` in the text, or -1. Matches only whole lines. */
const findLines = (text: string, lines: string): number => `\n${text}\n`.indexOf(`\n${lines}\n`);
