import { isValidPhone, normalizePhone } from '@core/utils/phone-utils.model';
import { escapeHtml } from '@ui-kit/markup/escape-html.model';

type Match = { start: number; text: string };

/** Returns an expression that finds the query. It ignores case and, in a phone number, single spaces. */
export function getFinalSearchString(text: string, query: string): RegExp | null {
  const characters = [...query.trim().replace(/\s+/g, ' ')];
  if (!text || !characters.length) return null;
  const literals = characters.map((character) => character.replace(/[\\^$.*+?()[\]{}|]/, '\\$&'));
  return new RegExp(literals.join(isValidPhone(text) ? '\\s?' : ''), 'iu');
}

/**
 * Returns the digits of a phone number that was typed in any format, or an empty text if it
 * contains letters.
 */
const toPhoneDigits = (query: string): string =>
  /\p{L}/u.test(query) ? '' : normalizePhone(query);

function findMatch(text: string, query: string): Match | null {
  const match =
    getFinalSearchString(text, query)?.exec(text) ??
    (isValidPhone(text, { onlyFullNumber: true })
      ? getFinalSearchString(text, toPhoneDigits(query))?.exec(text)
      : null);
  return match ? { start: match.index, text: match[0] } : null;
}

function highlight(text: string, match: Match | null): string {
  if (!match) return escapeHtml(text);
  const end = match.start + match.text.length;
  const mark = `<span class="text-highlight-search">${escapeHtml(match.text)}</span>`;
  return escapeHtml(text.slice(0, match.start)) + mark + escapeHtml(text.slice(end));
}

/** Returns markup in which the first match is highlighted. */
export const transformText = (text: string, query: string): string =>
  highlight(text, findMatch(text, query));

/** Returns markup in which every word of the query is highlighted, in any order. */
export function transformSwapText(text: string, query: string): string {
  const pieces = query.trim().replace(/\s+/, ' ').split(' ');
  if (pieces.length === 1) return transformText(text, query);
  const matches = pieces.flatMap((piece) => findMatch(text, piece)?.text ?? []);
  const highlightWord = (word: string) => {
    const matchInWord = matches.find((match) => word.includes(match));
    return highlight(
      word,
      matchInWord ? { start: word.indexOf(matchInWord), text: matchInWord } : null,
    );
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
  markLeft: number;
  markRight: number;
};

/** Cuts the beginning of a line that is too long, so that the match is visible. */
export function cutToMatch(
  text: string,
  query: string,
  { width, contentWidth, markLeft, markRight }: HighlightedLine,
): string {
  if (contentWidth <= width || markRight <= width / 2) return text;
  const matchStart = getTransformTextIndex(text, query);
  const characterWidth = Math.ceil(contentWidth / text.length);
  const fittingCount = Math.floor(width / characterWidth) - 3;
  if (query.length >= fittingCount) return markLeft > 0 ? text.slice(matchStart) : text;

  const isNearEnd = contentWidth - markRight < width / 3;
  const preferredStart = isNearEnd
    ? text.length - (fittingCount - 3)
    : Math.round((markRight - width / 2) / characterWidth);
  const start = Math.min(preferredStart, matchStart); // Never cuts off the beginning of the match
  return start > 0 ? '…' + text.slice(start) : text;
}
