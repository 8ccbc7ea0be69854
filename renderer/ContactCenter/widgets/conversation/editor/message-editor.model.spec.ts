/*
 * Checks `isReadyToSend` with a table of changes to a message that is ready to send, so that a
 * refusal comes from the changed fields.
 */
import { isReadyToSend, type MessageState } from './message-editor.model';

const ready: MessageState = {
  text: 'Hello',
  symbolsLeft: 155,
  files: [],
  phone: '+15550100000',
  isPhoneTyped: false,
  isMessagingEnabled: true,
  businessNumber: { isMmsEnabled: true },
};
/**
 * Ten of these files make exactly 500,000 bytes, which is still accepted. In the case with 450,001
 * more bytes, the total is one byte higher and is refused.
 */
const file = { sizeBytes: 50_000 };

// The eleven files have only 1 byte each, so that their number alone causes the refusal. The short
// number "55501" passes because the length is checked only for typed numbers.
it.each<[string, Partial<MessageState>, boolean]>([
  ['a text', {}, true],
  ['only blanks', { text: ' \n' }, false],
  ['a text that is too long', { symbolsLeft: -1 }, false],
  ['files without a text', { text: '', files: [file] }, true],
  ['the maximum number and size of files', { files: Array(10).fill(file) }, true],
  ['more files than allowed', { files: Array(11).fill({ sizeBytes: 1 }) }, false],
  ['files that are too large together', { files: [file, { sizeBytes: 450_001 }] }, false],
  [
    'a file from a number that can only send text',
    { files: [file], businessNumber: { isMmsEnabled: false } },
    false,
  ],
  ['text from a number that can only send text', { businessNumber: { isMmsEnabled: false } }, true],
  ['a file to an unfinished number', { files: [file], isPhoneTyped: true, phone: '+1555' }, false],
  ['a text to a client with a short number', { phone: '55501' }, true],
  ['a file without registration', { files: [file], isMessagingEnabled: false }, false],
  ['a text but without a business number', { businessNumber: null }, false],
])('checks whether a message with %s can be sent', (_, change, isReady) => {
  expect(isReadyToSend({ ...ready, ...change })).toBe(isReady);
});
