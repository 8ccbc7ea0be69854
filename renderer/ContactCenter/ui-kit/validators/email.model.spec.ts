/*
 * Runs the email check against accepted and rejected addresses, then limits the time it may take
 * on long invalid input.
 */
import { isValidEmail } from './email.model';

it.each([
  ['nora.lindt+calls@mail.example.com', true],
  ['NORA-LINDT@EXAMPLE.COM', true],
  ['"nora\\ lindt"@example.com', true],
  ['nora@[192.168.0.1]', true],
  ['nora@[1.2.3.tag:a\\ b]', true],
  ['', false],
  ['nora@example', false],
  ['nora@example.c', false],
  ['nora@example.123', false],
  ['.nora@example.com', false],
  ['nora..lindt@example.com', false],
  ['nora@-example.com', false],
  ['nora@[192.168.0.256]', false],
  ['nora@[192.168.0.01]', false],
  [' nora@example.com', false],
  ['nora@example.com\n', false],
  ['nöra@example.com', false],
])('%j: %s', (text, expected) => expect(isValidEmail(text)).toBe(expected));

it('quickly checks texts that are made to slow down a regular expression', () => {
  const start = performance.now();
  // The closing bracket is missing, so the match must fail. A backslash escapes only a tab or
  // space, which leaves one reading for this run of 5000.
  isValidEmail(`nora@[1.2.3.a:${'\\'.repeat(5000)}`);
  isValidEmail(`${'a'.repeat(5000)}`);
  isValidEmail(`nora@${'a-'.repeat(5000)}`);
  expect(performance.now() - start).toBeLessThan(200);
});
