import { joinFullName, layTextOver, splitLinks, toMailLink, withoutSent } from './text-utils.model';

it.each([
  ['no address', ['no address']],
  ['', ['']],
  ['https://a.example/b?c=d', ['<https://a.example/b?c=d>']],
  [
    'See https://a.example. Or http://b.example/ü now',
    ['See ', '<https://a.example.>', ' Or ', '<http://b.example/%C3%BC>', ' now'],
  ],
  ['https://a.example/50%25%20off?100%', ['<https://a.example/50%25%20off?100%25>']],
])('cuts "%s" into its links', (text, expected) => {
  const pieces = splitLinks(text).map(({ link, value }) => (link ? `<${value}>` : value));
  expect(pieces).toEqual(expected);
});

it('joins the parts of a name that are there', () => {
  expect(joinFullName('Ann', 'Lee')).toBe('Ann Lee');
  expect(joinFullName('', 'Lee')).toBe('Lee');
  expect(joinFullName('Ann', undefined, 'M.')).toBe('Ann M.');
});

it('lets an address add no recipient to its link', () => {
  expect(toMailLink('a+b@c.example?bcc=x@y.example')).toBe(
    'mailto:a%2Bb@c.example%3Fbcc%3Dx@y.example',
  );
});

it.each([
  ['nothing has changed', 'Has a dog', 'Has a dog', 'Has two dogs', 'Has two dogs'],
  [
    'both have gone on',
    'Has a dog. Call late',
    'Has a dog',
    'Has a dog and a cat',
    'Has a dog. Call late\nand a cat',
  ],
  ['both have begun', 'Call late', '', 'Has a dog', 'Call late\nHas a dog'],
  [
    'one has written anew',
    'Call late',
    'Has a dog',
    'Moved to Dallas',
    'Call late\nMoved to Dallas',
  ],
  ['one has deleted it', '', 'Has a dog', 'Has a dog and a cat', 'and a cat'],
  [
    'one has gone on within a word',
    'Has a dog. Call late',
    'Has a dog',
    'Has a doghouse',
    'Has a dog. Call late\nHas a doghouse',
  ],
])('keeps the text of both where %s', (_, stored, opened, typed, expected) => {
  expect(layTextOver(stored, opened, typed)).toBe(expected);
});

const first = { text: 'Two untis', over: '' };
const corrected = { text: 'Two units on the roof', over: '' };
const added = { text: 'Has a dog\nCall late', over: 'Has a dog' };
const shortened = { text: 'Has a dog', over: 'Has a dog and a cat' };
const short = { text: 'ok', over: '' };

it.each([
  ['was alone there', 'Two untis', [first], ''],
  ['stands among words of a colleague', 'Two untis\nCall late', [first], '\nCall late'],
  ['was the last of several', 'Two units on the roof', [first, corrected], ''],
  ['was not the last of several', 'Two untis', [first, corrected], ''],
  ['went on from other words', 'Has a dog\nCall late', [added], 'Has a dog'],
  ['took words away', 'Has a dog', [shortened], 'Has a dog and a cat'],
  ['has not arrived', 'Has a dog and a cat', [shortened], 'Has a dog and a cat'],
  ['is only a part of a word', 'Looks after the keys', [short], 'Looks after the keys'],
  ['stands below such a word', 'Looks fine\nok', [short], 'Looks fine\n'],
])('finds what was stored before a text that %s', (_, stored, sent, expected) => {
  expect(withoutSent(stored, sent)).toBe(expected);
});
