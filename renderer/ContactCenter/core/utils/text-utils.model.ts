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
 * the target "_blank", because a webmail site would otherwise replace
 * this page.
 */
export const toMailLink = (email: string): string =>
  `mailto:${encodeURIComponent(email).replaceAll('%40', '@')}`;

/**
 * Combines the text that the user has typed with the stored text, which a colleague may have changed
 * since the user started typing. If the user has only added text, appends just the addition to the
 * stored text.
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

/** `text` is what the user has saved. `previous` is the stored text that it was meant to replace. */
export type SentText = { text: string; previous: string };

/**
 * Undoes the user's own saves in the stored text. Because the responses to these saves were lost, each
 * of them may have failed or succeeded. Compares only whole lines, because a short text such as "ok"
 * may be part of a colleague's sentence.
 */
export function removeSentTexts(storedText: string, sentTexts: readonly SentText[]): string {
  const hasBeenSaved = ({ text, previous: replacedText }: SentText) => {
    if (storedText === text) return true;
    const wasThereBefore = containsLines(replacedText, text);
    return !wasThereBefore && containsLines(storedText, text);
  };
  const [longestSavedText] = sentTexts
    .filter(hasBeenSaved)
    .sort((left, right) => right.text.length - left.text.length);
  if (!longestSavedText) return storedText;
  // If several saves have succeeded, the longest text contains the shorter ones.
  const { text: savedText, previous: replacedText } = longestSavedText;
  const start = findLines(storedText, savedText);
  const end = start + savedText.length;
  return storedText.slice(0, start) + replacedText + storedText.slice(end);
}

const containsLines = (text: string, lines: string): boolean => findLines(text, lines) >= 0;

/** Returns the index at which these lines start in the text, or -1. */
const findLines = (text: string, lines: string): number => `\n${text}\n`.indexOf(`\n${lines}\n`);
