import { isValidPhone, normalizePhone } from '@core/utils/phone-utils.model';
import { escapeHtml } from '@ui-kit/markup/escape-html.model';

type Match = { start: number; text: string };

/**
 * Returns a regular expression that finds the query in the text. Spaces within a phone number are
 * ignored.
 */
export function getFinalSearchString(text: string, query: string): RegExp | null {
  const characters = [...query.trim().replace(/\s+/g, ' ')];
  if (!text || !characters.length) return null;
  const escapedCharacters = characters.map((character) =>
    character.replace(/[\\^$.*+?()[\]{}|]/, '\\$&'),
  );
  const optionalSpace = '\\s?';
  const separator = isValidPhone(text) ? optionalSpace : '';
  return new RegExp(escapedCharacters.join(separator), 'iu');
}

/**
 * Returns the digits of a phone number that was typed in any format, or an empty string if the
 * query contains letters.
 */
const toPhoneDigits = (query: string): string =>
  /\p{L}/u.test(query) ? '' : normalizePhone(query);

function findQuery(text: string, query: string): Match | null {
  const match = getFinalSearchString(text, query)?.exec(text);
  return match ? { start: match.index, text: match[0] } : null;
}

function findMatch(text: string, query: string): Match | null {
  const match = findQuery(text, query);
  if (match) return match;
  const isPhone = isValidPhone(text, { onlyFullNumber: true });
  return isPhone ? findQuery(text, toPhoneDigits(query)) : null;
}

function highlight(text: string, match: Match | null): string {
  if (!match) return escapeHtml(text);
  const textBefore = text.slice(0, match.start);
  const textAfter = text.slice(match.start + match.text.length);
  const highlightedMatch = `<span class="text-highlight-search">${escapeHtml(match.text)}</span>`;
  return escapeHtml(textBefore) + highlightedMatch + escapeHtml(textAfter);
}

/** Returns the text as HTML with the first match highlighted. */
export const transformText = (text: string, query: string): string =>
  highlight(text, findMatch(text, query));

/** Returns the text as HTML with each word of the query highlighted wherever it occurs. */
export function transformSwapText(text: string, query: string): string {
  const queryWords = query.trim().replace(/\s+/, ' ').split(' ');
  if (queryWords.length === 1) return transformText(text, query);
  const textsToHighlight = queryWords
    .map((queryWord) => findMatch(text, queryWord)?.text)
    .filter((matchedText) => matchedText !== undefined);
  const highlightWord = (word: string) => {
    const textInWord = textsToHighlight.find((matchedText) => word.includes(matchedText));
    if (!textInWord) return escapeHtml(word);
    return highlight(word, { start: word.indexOf(textInWord), text: textInWord });
  };
  return text.split(' ').map(highlightWord).join(' ');
}

export const getTransformTextIndex = (text: string, query: string): number =>
  findMatch(text, query)?.start ?? -1;

export const isTransformText = (text: string, query: string): boolean =>
  findMatch(text, query) !== null;

/** All values are in px. The edges of the highlight are relative to the element's left edge. */
export type HighlightedLine = {
  width: number;
  contentWidth: number;
  highlightLeft: number;
  highlightRight: number;
};

const ellipsisLength = 3;

/** Cuts off the beginning of a line that is too long, so that the match is visible. */
export function cutToMatch(
  text: string,
  query: string,
  { width, contentWidth, highlightLeft, highlightRight }: HighlightedLine,
): string {
  const fitsCompletely = contentWidth <= width;
  const isMatchInFirstHalf = highlightRight <= width / 2;
  if (fitsCompletely || isMatchInFirstHalf) return text;

  const matchStart = getTransformTextIndex(text, query);
  const characterWidth = Math.ceil(contentWidth / text.length);
  const fittingCharacters = Math.floor(width / characterWidth) - ellipsisLength;
  const isMatchTooLong = query.length >= fittingCharacters;
  if (isMatchTooLong) return highlightLeft > 0 ? text.slice(matchStart) : text;

  const startThatShowsEnd = text.length - (fittingCharacters - ellipsisLength);
  const startThatCentersMatch = Math.round((highlightRight - width / 2) / characterWidth);
  const isMatchNearEnd = contentWidth - highlightRight < width / 3;
  const preferredStart = isMatchNearEnd ? startThatShowsEnd : startThatCentersMatch;
  const start = Math.min(preferredStart, matchStart); // Never cuts off the beginning of the match
  return start > 0 ? '…' + text.slice(start) : text;
}
