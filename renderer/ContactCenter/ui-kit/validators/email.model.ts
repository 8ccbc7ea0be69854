const atom = "[\\w!#$%&'*+/=?^`{|}~-]+";
const quoted =
  '"(?:[\\x01-\\x08\\x0b\\x0c\\x0e-\\x1f!#-[\\]-\\x7f]|\\\\[\\x01-\\x09\\x0b\\x0c\\x0e-\\x7f])*"';
const localPart = `(?:${atom}(?:\\.${atom})*|${quoted})`;

const label = '[a-z0-9](?:[a-z0-9-]*[a-z0-9])?';
const domainName = `(?:${label}\\.)+[a-z]{2,}`;
const byte = '(?:25[0-5]|2[0-4]\\d|1\\d\\d|[1-9]?\\d)';
// A backslash is a character of its own here: were it also to open pairs with any other, a short
// text that fails could be read in millions of ways.
const literal = `[a-z0-9-]*[a-z0-9]:(?:[\\x01-\\x08\\x0b\\x0c\\x0e-\\x1f!-\\x7f]|\\\\[\\t ])+`;
const address = `\\[(?:${byte}\\.){3}(?:${byte}|${literal})\\]`;

const email = new RegExp(`^${localPart}@(?:${domainName}|${address})$`, 'i');

/** RFC 5322 in its common form; the last label of a domain has letters only. */
export const isValidEmail = (text: string | null | undefined): boolean =>
  !!text && email.test(text);
