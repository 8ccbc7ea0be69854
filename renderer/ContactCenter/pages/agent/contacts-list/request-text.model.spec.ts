/*
 * Tests the texts and times in an interaction's row: the description of the last request, hidden
 * messages, file counts and the short time format. Most cases build on a minimal call or message
 * and add just the fields that matter, so every other field is undefined.
 */
import type { Interaction } from '@data/interactions/interaction.model';
import {
  createRequestTimeFormat,
  getFilesText,
  getRequestText,
  getRequestTime,
  isHiddenMessage,
} from './request-text.model';

const call = { lastRequestType: 'Call', lastRequestDirection: 'Inbound' } as const;
const message = { lastRequestType: 'Message', accessedByCurrentUser: true } as const;

// Some cases set competing fields to fix the precedence: ringing wins over an earlier missed
// state, "Voicemail" over "Missed", and a draft over the call.
it.each<[string, Partial<Interaction>]>([
  ['Ringing', { ...call, lastCallRealtimeStatus: 'Ringing', lastCallState: 'Missed' }],
  ['Inbound call on hold', { ...call, lastCallRealtimeStatus: 'Hold' }],
  [
    'Ongoing outbound call',
    { ...call, lastRequestDirection: 'Outcamp', lastCallRealtimeStatus: 'Ongoing' },
  ],
  ['Missed inbound call', { ...call, lastCallState: 'Missed' }],
  ['Voicemail', { ...call, isVoicemail: true, lastCallState: 'Missed' }],
  ['Hello', { ...message, lastMessageText: 'Hello' }],
  ['a.png', { ...message, lastMessageAttachmentCount: 1, lastMessageAttachmentName: 'a.png' }],
  ['Later', { ...call, draft: { message: 'Later', date: new Date(), number: '' } }],
])('describes a request as "%s"', (text, interaction) =>
  expect(getRequestText({ id: '1', ...interaction })).toBe(text),
);

it('recognises a message that the user may not read', () => {
  expect(isHiddenMessage({ id: '1', ...message })).toBe(true);
  expect(isHiddenMessage({ id: '1', ...message, lastMessageText: 'Hi' })).toBe(false);
  // A call has no message text either, but only messages can be hidden.
  expect(isHiddenMessage({ id: '1', ...call })).toBe(false);
});

it('returns no time for a running incoming call, which still has the time of the previous request', () => {
  const lastRequestTime = new Date();
  const ended = { ...call, id: '1', lastRequestTime, lastRequestDirection: 'Inbound' } as const;
  expect(getRequestTime(ended)).toBe(lastRequestTime);
  // The same object differs only by the running status, so that alone must suppress the time.
  expect(getRequestTime({ ...ended, lastCallRealtimeStatus: 'Ongoing' })).toBeUndefined();
});

it('counts several files, but not a single one', () => {
  const files = { id: '1', ...message, lastMessageAttachmentType: 1 } as const;
  expect(getFilesText({ ...files, lastMessageAttachmentCount: 3 })).toBe('3 Files');
  expect(getFilesText({ ...files, lastMessageAttachmentCount: 1 })).toBe('');
});

// Now is noon on Thursday, December 31, 2026. December 25 is six days back and still gets its
// weekday, whereas December 24 gets a date, and the year appears for 2025. January 2 shows that a
// time in the near future gets a weekday as well.
it.each([
  ['2026-12-31T09:05:00', '09:05 AM'],
  ['2027-01-02T09:05:00', 'Sat'],
  ['2026-12-25T09:05:00', 'Fri'],
  ['2026-12-24T09:05:00', 'Dec 24'],
  ['2025-12-31T09:05:00', 'Dec 31, 2025'],
])('formats the time %s as "%s"', (time, text) => {
  // The clock must be faked before the format is created, because the format is tied to the day of
  // its creation.
  vi.useFakeTimers({ now: new Date('2026-12-31T12:00:00') });
  expect(createRequestTimeFormat()(new Date(time))).toBe(text);
  vi.useRealTimers();
});
