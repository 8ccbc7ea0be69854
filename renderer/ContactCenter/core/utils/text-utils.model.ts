export type TextPiece = { link: boolean; value: string };

export const isDigits = (text: string): boolean => /^\d+$/.test(text);

/** Replaces the wide digits and signs of an Asian input method by those that numbers consist of. */
export const toNarrow = (text: string): string =>
  text.replace(/[\uff01-\uff5e]/g, (wide) => String.fromCharCode(wide.charCodeAt(0) - 0xfee0));

export const joinFullName = (
  first: string | null | undefined,
  last: string | null | undefined,
  middle?: string | null,
): string => `${first ?? ''}${middle ? ` ${middle}` : ''} ${last ?? ''}`.trim();

const links = /https?:\/\/[\p{L}\p{N}\-._~:/?#@!$&()*+,;=%]+/gu;

/** Splits a message into text and links. */
export function splitLinks(text: string): TextPiece[] {
  const pieces: TextPiece[] = [];
  let end = 0;
  for (const { 0: address, index } of text.matchAll(links)) {
    pieces.push({ link: false, value: text.slice(end, index) });
    pieces.push({ link: true, value: encodeAddress(address) });
    end = index + address.length;
  }
  if (!pieces.length) return [{ link: false, value: text }];
  pieces.push({ link: false, value: text.slice(end) });
  return pieces.filter(({ value }) => value);
}

/** Encodes an address without encoding existing escapes again. */
const encodeAddress = (address: string) => encodeURI(address).replace(/%25([\da-f]{2})/gi, '%$1');

/**
 * An address can't add recipients or a text of its own to the link. Its anchor needs the target
 * "_blank", or the browser would treat the click as leaving the page, which an online mail program
 * really replaces.
 */
export const toMailLink = (email: string): string =>
  `mailto:${encodeURIComponent(email).replaceAll('%40', '@')}`;

/**
 * Lays what was typed over a text that somebody else may have changed since. Both stay, except where
 * the typed text only goes on from the one that was there.
 */
export function layTextOver(stored: string, opened: string, typed: string): string {
  if (stored === opened) return typed;
  const isContinued = typed.startsWith(opened) && !cutsWord(typed, opened.length);
  const added = isContinued ? typed.slice(opened.length) : typed;
  return [stored, added.trim()].filter(Boolean).join('\n');
}

/** Whether the places before and after the cut both hold a letter or digit. */
const cutsWord = (text: string, cut: number): boolean =>
  /^[\p{L}\p{N}]{2}$/u.test(text.slice(cut - 1, cut + 1));

/** A text that was sent, and the stored one over which it was laid. */
export type SentText = { text: string; over: string };

/**
 * Returns the stored text without the user's own earlier saves, of which nobody knows whether they
 * have arrived. Only whole lines count as such a save: a short one like "ok" is also a part of words
 * that a colleague has written.
 */
export function withoutSent(stored: string, sent: readonly SentText[]): string {
  const isStored = ({ text, over }: SentText) =>
    stored === text || (findLines(stored, text) >= 0 && findLines(over, text) < 0);
  // Of those that go on from one another, the longest holds the others.
  const [own] = sent.filter(isStored).sort((a, b) => b.text.length - a.text.length);
  if (!own) return stored;
  const start = findLines(stored, own.text);
  return stored.slice(0, start) + own.over + stored.slice(start + own.text.length);
}

/** Returns where the lines begin in the text, or -1. */
const findLines = (text: string, lines: string): number => `\n${text}\n`.indexOf(`\n${lines}\n`);
