/*
 * Checks which texts can be searched, which hint explains a refusal, and how client searches turn
 * into phone numbers. The first table runs three functions on the same input, so that the hint and
 * the error state are tested together with the decision itself.
 */
import type { Interaction } from '@data/interactions/interaction.model';
import type { ReportSearchType } from '@data/reports/report-search.model';
import {
  canSearch,
  getSearchHint,
  isInvalidText,
  toClientTarget,
  toSearchedNumber,
} from './report-search-bar.model';

const guid = '5f214e33-0c1d-4b52-9a57-3f1d9a0b6c11';

// Dropping one character leaves 35, which asks for the full length. Replacing the hyphens keeps
// 36, so the text counts as malformed instead. A prefix such as '77:' is accepted.
it.each<[ReportSearchType, string, boolean, string | null]>([
  ['client', '', false, null],
  ['client', 'Li', false, 'Type 1 more character'],
  ['client', 'Lin', true, null],
  ['message', 'a text of more than twenty characters', true, null],
  ['traceId', guid.slice(1), false, 'Enter 36 characters to search by Trace ID'],
  ['traceId', guid.replaceAll('-', '_'), false, 'Enter a valid Trace ID for searching'],
  ['traceId', `77:${guid}`, true, null],
])('searches by %s for "%s": %s', (type, text, expected, hint) => {
  expect(canSearch(text, type)).toBe(expected);
  expect(getSearchHint(text, type)).toBe(hint);
  // Short text such as 'Li' gets a hint but isn't marked as an error. An incomplete trace ID is.
  expect(isInvalidText(text, type)).toBe(type === 'traceId' && !expected);
});

// 'Apt 12' is ruled out by its Latin letters. The Cyrillic name passes that test and is rejected
// by the phone check.
it.each([
  ['(512) 555-01 00', '5125550100'],
  ['+1 512 555', '+1512555'],
  ['Apt 12', null],
  ['Ольга', null],
])('reads "%s" as the number %s', (text, number) => {
  expect(toSearchedNumber(text)).toBe(number);
});

it('searches for all numbers of the matching clients, or for the text if they have none', () => {
  const client = (...phones: (string | undefined)[]) =>
    ({ channels: phones.map((phone) => ({ phone })) }) as Interaction;
  // Missing phones are skipped, while repeated numbers and their order are kept.
  expect(toClientTarget('ann', [client('1', undefined), client('2', '1')])).toEqual([
    '1',
    '2',
    '1',
  ]);
  expect(toClientTarget('ann', [client()])).toBe('ann');
});
