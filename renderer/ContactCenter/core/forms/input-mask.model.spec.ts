/*
 * Tests `maskPhone` in three ways: single edits with the caret's position, a number typed digit by
 * digit, and copied text. In the first group, the "|" in the input is the caret after the
 * browser's edit but before masking, and the "|" in the result is where it ends up.
 */
import { maskPhone } from './input-mask.model';

/** Masks the text. The "|" marks the caret. */
const mask = (edited: string) => {
  const { text, caret } = maskPhone({ text: edited.replace('|', ''), caret: edited.indexOf('|') });
  return `${text.slice(0, caret)}|${text.slice(caret)}`;
};

// Ten digits get the country code unless they begin with 1, since these may be the start of an
// eleven-digit number: "155 501 0000" stays as it is, and one more 0 turns it into "+1 555 010
// 0000". The caret follows the digits before it, not its old index. In "55|5 010 0000" it stands
// after two digits, and after the added 1 it stands after three, at "+1 55|".
it.each([
  ['groups a short number', '5550|', '555 0|'],
  ['keeps an extension', '204|', '204|'],
  ['completes a local number', '555 010 0000|', '+1 555 010 0000|'],
  [
    'does not complete ten digits that begin with the country code',
    '155 501 0000|',
    '155 501 0000|',
  ],
  ['formats a number with its country code', '155 501 00000|', '+1 555 010 0000|'],
  ['accepts a plus as the first character', '+|', '+|'],
  ['formats a pasted number', ' +44 (20) 7946-0000|', '+4 420 794 60000|'],
  ['removes letters', '55x|5', '55|5'],
  ['removes digits beyond the end of the mask', '+1 555 010 000000009|', '+1 555 010 00000000|'],
  ['keeps the caret where a digit was typed', '+1 559|5 010 0000', '+1 559| 501 00000'],
  ['keeps the caret where a digit was deleted', '+1 55| 010 0000', '+1 55|0 100 000'],
  ['moves the caret over a blank on Backspace', '+1 555|010 0000', '+1 555| 010 0000'],
  ['keeps the caret when it adds the country code', '55|5 010 0000', '+1 55|5 010 0000'],
  ['keeps the caret behind the plus', '+|555 010', '+|5 550 10'],
  ['keeps the caret when it replaces the exit code', '0044 20 79|46 000', '+4 420 79|4 6000'],
  ['keeps the caret at the start', '|555 0100', '|555 010 0'],
])('%s', (_, edited, shown) => expect(mask(edited)).toBe(shown));

it.each(['011442079460000', '00442079460000'])(
  'replaces the exit code of %s while it is typed',
  (digits) => {
    // Each step appends a digit to the text that the previous step has formatted, as in a real
    // input. This shows that blanks or a "+" inserted early don't disturb the digits that follow.
    const type = (shown: string, digit: string) => {
      const text = shown + digit;
      return maskPhone({ text, caret: text.length }).text;
    };
    expect([...digits].reduce(type, '')).toBe('+4 420 794 60000');
  },
);

// Copied text may hold more than the number. An extension is cut off, and the "(0)" is dropped
// after +49 but its zero is kept after +39. The caret is 0 because only the text is compared.
it.each([
  ['(512) 555-8001 x204', '+1 512 555 8001'],
  ['(+49) 30 901820', '+4 930 901 820'],
  ['+49 (0)30 901820', '+4 930 901 820'],
  ['0049 (0) 30 901820', '+4 930 901 820'],
  ['+39 (0)6 12345678', '+3 906 123 45678'],
  ['(512) 555-8001 #204', '+1 512 555 8001'],
  ['+1 512 555 8001, 204', '+1 512 555 8001'],
  ['512,555,8001', '+1 512 555 8001'],
  ['＋４９ ３０ ９０１８２０', '+4 930 901 820'],
  ['\u202A+1 512 555 8001\u202C', '+1 512 555 8001'],
  ['011 44 20 7946 0000', '+4 420 794 60000'],
  ['Tel. 512-555-8001 (office)', '+1 512 555 8001'],
])('reads the copied text "%s" as %s', (text, shown) =>
  expect(maskPhone({ text, caret: 0, isCopied: true }).text).toBe(shown),
);
