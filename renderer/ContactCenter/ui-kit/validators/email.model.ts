const atom = "[\\w!#$%&'*+/=?^`{|}~-]+";
const quoted =
  '"(?:[\\x01-\\x08\\x0b\\x0c\\x0e-\\x1f!#-[\\]-\\x7f]|\\\\[\\x01-\\x09\\x0b\\x0c\\x0e-\\x7f])*"';
const localPart = `(?:${atom}(?:\\.${atom})*|${quoted})`;

const label = '[a-z0-9](?:[a-z0-9-]*[a-z0-9])?';
const domainName = `(?:${label}\\.)+[a-z]{2,}`;
const byte = '(?:25[0-5]|2[0-4]\\d|1\\d\\d|[1-9]?\\d)';
// A backslash can escape only a tab or a space here. If it could escape every character, a short invalid
// text would have millions of possible readings, and checking them would freeze the page.
const literal = `[a-z0-9-]*[a-z0-9]:(?:[\\x01-\\x08\\x0b\\x0c\\x0e-\\x1f!-\\x7f]|\\\\[\\t ])+`;
const address = `\\[(?:${byte}\\.){3}(?:${byte}|${literal})\\]`;

const email = new RegExp(`^${localPart}@(?:${domainName}|${address})$`, 'i');

/** Checks the common form of RFC 5322. The last part of a domain must consist of letters. */
export const isValidEmail = (text: string | null | undefined): boolean =>
  !!text && email.test(text);
