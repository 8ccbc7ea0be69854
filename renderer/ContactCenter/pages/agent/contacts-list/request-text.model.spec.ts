import type { Interaction } from '@data/interactions/interaction.model';
import { getRequestText, isHiddenMessage } from './request-text.model';

const call = { lastRequestType: 'Call', lastRequestDirection: 'Inbound' } as const;
const message = { lastRequestType: 'Message', accessedByCurrentUser: true } as const;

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
])('says "%s"', (text, interaction) =>
  expect(getRequestText({ id: '1', ...interaction })).toBe(text),
);

it('tells a message that may not be read', () => {
  expect(isHiddenMessage({ id: '1', ...message })).toBe(true);
  expect(isHiddenMessage({ id: '1', ...message, lastMessageText: 'Hi' })).toBe(false);
  expect(isHiddenMessage({ id: '1', ...call })).toBe(false);
});
