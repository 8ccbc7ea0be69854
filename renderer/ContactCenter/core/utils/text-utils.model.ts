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
  const added = typed.startsWith(opened) ? typed.slice(opened.length) : typed;
  return [stored, added.trim()].filter(Boolean).join('\n');
}

/** A text that was sent, and the stored one over which it was laid. */
export type SentText = { text: string; over: string };

/**
 * Returns the stored text as it was before the user's own saves, of which nobody knows whether they
 * have arrived.
 */
export function withoutSent(stored: string, sent: readonly SentText[]): string {
  const isStored = ({ text, over }: SentText) =>
    stored === text || (stored.includes(text) && !over.includes(text));
  // Of those that go on from one another, the longest holds the others.
  const [own] = sent.filter(isStored).sort((a, b) => b.text.length - a.text.length);
  return own ? stored.replace(own.text, () => own.over) : stored;
}
