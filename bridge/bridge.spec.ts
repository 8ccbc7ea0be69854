/*
 * Tests the parsing of error answers, the removal of secrets from text and the forwarding of
 * console output. The first two are tables of inputs and expected results. The last installs the
 * page hooks on a stubbed console and window, which the cleanup after each test takes away again.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { parseIpcError } from './channels.model';
import { installPageHooks } from './page-hooks';
import { secretsRedactor } from './redact-secrets.model';

afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

it.each([
  ['error:401', 401],
  ['error:401:more', 401],
  ['error:', undefined],
  ['error: not found', undefined],
  ['1.0.0', undefined],
])('parses the answer "%s" as the error code %s', (answer, code) =>
  expect(parseIpcError(answer)).toBe(code),
);

// Covers plain, percent-encoded and JSON-embedded addresses. The last row shows that a longer
// name, such as "monkey" or "tokens", isn't mistaken for a secret one.
it.each([
  ['https://a.example/agent?x=1&webtoken=abc&y=2', 'https://a.example/agent?x=1&webtoken=***&y=2'],
  ['https://a.example/#/agent?webtoken=abc', 'https://a.example/#/agent?webtoken=***'],
  [
    'https://a.example/?to=%2Fb%3Fkey%3Dabc%26z%3D1',
    'https://a.example/?to=%2Fb%3Fkey%3D***%26z%3D1',
  ],
  ['https://a.example/f?X-Amz-Signature=ab12 sent', 'https://a.example/f?X-Amz-Signature=*** sent'],
  [
    '{"url":"https://a.example/?access_token=abc"}',
    '{"url":"https://a.example/?access_token=***"}',
  ],
  ['https://a.example/?monkey=1&tokens=2', 'https://a.example/?monkey=1&tokens=2'],
])('removes the secrets from %s', (text, expected) => {
  expect(secretsRedactor('key')(text)).toBe(expected);
});

it("forwards the page's console output, even values that can't be copied", () => {
  const sent: unknown[][] = [];
  // Like the bridge, this function throws on values that can't be cloned.
  const log = (...data: unknown[]) => void sent.push(structuredClone(data));
  const originalLog = vi.spyOn(console, 'log').mockImplementation(() => undefined);
  // The hooks get a copy, so the real console stays unchanged. The copy is made after the spy, so
  // its `log` is the spy.
  const console_ = { ...console };
  vi.stubGlobal('console', console_);
  vi.stubGlobal('window', {
    platform: { console: { info: log, log, warn: log, error: log } },
    addEventListener: () => undefined,
  });
  installPageHooks();

  const circle: Record<string, unknown> = {};
  circle['self'] = circle;
  console.log('tag', 1, [2], null, { a: 1 }, new TypeError('broken'), circle);
  console.log([() => 1], Object.create(null));
  // JSON can't express a circular object, which therefore arrives as its plain string form, and it
  // turns a function in a list into null.
  expect(sent).toEqual([
    ['tag', 1, [2], null, '{"a":1}', 'TypeError: broken', '[object Object]'],
    ['[null]', '{}'],
  ]);
  expect(originalLog).toHaveBeenCalledTimes(2);
});
