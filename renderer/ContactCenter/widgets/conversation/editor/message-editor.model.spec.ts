import { isReadyToSend, type MessageState } from './message-editor.model';

const ready: MessageState = {
  text: 'Hello',
  symbolsLeft: 155,
  files: [],
  phone: '+15550100000',
  isTyped: false,
  isMessagingEnabled: true,
  businessNumber: { isMmsEnabled: true },
};
const file = { sizeBytes: 50_000 };

it.each<[string, Partial<MessageState>, boolean]>([
  ['a text', {}, true],
  ['nothing but blanks', { text: ' \n' }, false],
  ['a text that is too long', { symbolsLeft: -1 }, false],
  ['files without a text', { text: '', files: [file] }, true],
  ['as many files, and as large ones, as allowed', { files: Array(10).fill(file) }, true],
  ['one file more', { files: Array(11).fill({ sizeBytes: 1 }) }, false],
  ['files that are too large together', { files: [file, { sizeBytes: 450_001 }] }, false],
  [
    'a file from a number for texts alone',
    { files: [file], businessNumber: { isMmsEnabled: false } },
    false,
  ],
  ['a text from that number', { businessNumber: { isMmsEnabled: false } }, true],
  ['a file to an unfinished number', { files: [file], isTyped: true, phone: '+1555' }, false],
  ['a text to a client with a short number', { phone: '55501' }, true],
  ['a file without registration', { files: [file], isMessagingEnabled: false }, false],
  ['a text without a number to send from', { businessNumber: null }, false],
])('decides on %s', (_, change, isReady) => {
  expect(isReadyToSend({ ...ready, ...change })).toBe(isReady);
});
