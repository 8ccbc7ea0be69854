/*
 * Checks the text helpers with tables of examples: splitting text into links, joining names,
 * building mail links, merging two users' edits and taking a user's own saves out of a stored
 * text. Merging and removing are counterparts, and both must respect word or line boundaries.
 */
import {
  joinFullName,
  mergeTexts,
  splitLinks,
  toMailLink,
  removeSentTexts,
} from './text-utils.model';

// The full stop after "a.example" stays in the link, because the pattern accepts dots. In the last
// row, `encodeURI` turns "%25" into "%2525", which is changed back to "%25", while the lone "%" at
// the end has no hex digits after it and stays encoded as "%25".
it.each([
  ['no address', ['no address']],
  ['', ['']],
  ['https://a.example/b?c=d', ['<https://a.example/b?c=d>']],
  [
    'See https://a.example. Or http://b.example/ü now',
    ['See ', '<https://a.example.>', ' Or ', '<http://b.example/%C3%BC>', ' now'],
  ],
  ['https://a.example/50%25%20off?100%', ['<https://a.example/50%25%20off?100%25>']],
])('splits "%s" into text and links', (text, expected) => {
  // The angle brackets only mark which pieces are links, so that the expected values can be plain
  // strings.
  const pieces = splitLinks(text).map(({ link, value }) => (link ? `<${value}>` : value));
  expect(pieces).toEqual(expected);
});

it('joins the parts of a name that are not empty', () => {
  expect(joinFullName('Ann', 'Lee')).toBe('Ann Lee');
  expect(joinFullName('', 'Lee')).toBe('Lee');
  expect(joinFullName('Ann', undefined, 'M.')).toBe('Ann M.');
});

// "@" stays readable, but "?" and "=" are encoded, so the `bcc` part remains inside the address.
it("doesn't let an address add a recipient to the link", () => {
  expect(toMailLink('a+b@c.example?bcc=x@y.example')).toBe(
    'mailto:a%2Bb@c.example%3Fbcc%3Dx@y.example',
  );
});

// The columns are the stored text, the text when editing began and the typed text. "Has a
// doghouse" starts with "Has a dog", but the cut would fall between two letters, so the whole
// typed text is appended instead of "house".
it.each([
  ['the stored text has not changed', 'Has a dog', 'Has a dog', 'Has two dogs', 'Has two dogs'],
  [
    'both users have added something',
    'Has a dog. Call late',
    'Has a dog',
    'Has a dog and a cat',
    'Has a dog. Call late\nand a cat',
  ],
  [
    'both users have written the first comment',
    'Call late',
    '',
    'Has a dog',
    'Call late\nHas a dog',
  ],
  [
    'the user has replaced the text',
    'Call late',
    'Has a dog',
    'Moved to Dallas',
    'Call late\nMoved to Dallas',
  ],
  ['a colleague has deleted the text', '', 'Has a dog', 'Has a dog and a cat', 'and a cat'],
  [
    'the user has continued a word',
    'Has a dog. Call late',
    'Has a dog',
    'Has a doghouse',
    'Has a dog. Call late\nHas a doghouse',
  ],
])("merges the user's text into the stored one when %s", (_, stored, opened, typed, expected) => {
  expect(mergeTexts(stored, opened, typed)).toBe(expected);
});

/**
 * Each save pairs the sent text with the text it replaced, which has to reappear when the save is
 * removed.
 */
const misspelt = { text: 'Two untis', previous: '' };
const corrected = { text: 'Two units on the roof', previous: '' };
const added = { text: 'Has a dog\nCall late', previous: 'Has a dog' };
const shortened = { text: 'Has a dog', previous: 'Has a dog and a cat' };
const short = { text: 'ok', previous: '' };

// "Two untis" matches only the first of two saves, so that one is undone. "Has a dog" isn't a
// whole line of "Has a dog and a cat", so nothing is removed there.
it.each([
  ['the whole stored text', 'Two untis', [misspelt], ''],
  ["above a colleague's line", 'Two untis\nCall late', [misspelt], '\nCall late'],
  ['the last of two saves', 'Two units on the roof', [misspelt, corrected], ''],
  ['the first of two saves', 'Two untis', [misspelt, corrected], ''],
  ['an addition to an older text', 'Has a dog\nCall late', [added], 'Has a dog'],
  ['a shorter version of an older text', 'Has a dog', [shortened], 'Has a dog and a cat'],
  ['not stored', 'Has a dog and a cat', [shortened], 'Has a dog and a cat'],
  ['only part of a word', 'Looks after the keys', [short], 'Looks after the keys'],
  ['below a similar word', 'Looks fine\nok', [short], 'Looks fine\n'],
])("removes the user's own save when it is %s", (_, stored, sentTexts, expected) => {
  expect(removeSentTexts(stored, sentTexts)).toBe(expected);
});
