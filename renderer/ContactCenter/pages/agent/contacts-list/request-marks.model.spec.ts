/*
 * Checks badge and activity mark together for typical last requests, since both are derived from
 * the same fields. The shared fragments below are combined by spreading, where later fields
 * replace earlier ones.
 */
import type { Interaction } from '@data/interactions/interaction.model';
import { getActivityMark, getRequestBadge } from './request-marks.model';

const inbound = { lastRequestDirection: 'Inbound' } as const;
const outbound = { lastRequestDirection: 'Outbound' } as const;
const call = { lastRequestType: 'Call', ...inbound } as const;
const message = { lastRequestType: 'Message', lastMessageText: 'Hi', ...inbound } as const;
const draft = { message: 'Later', date: new Date(), number: '' };

// The columns are the case, its fields, the badge as "icon look", and the mark. "inbound missed"
// with "Ongoing" shows that the badge can recall a missed call while the mark tells of the running
// one.
it.each<[string, Partial<Interaction>, string, string | null]>([
  ['a ringing call', { ...call, lastCallRealtimeStatus: 'Ringing' }, 'inbound live', 'Ringing'],
  [
    'a call with a client who was missed before',
    { ...call, lastCallRealtimeStatus: 'Ongoing', lastCallState: 'Missed' },
    'inbound missed',
    'Ongoing',
  ],
  [
    'a campaign call on hold',
    { ...call, lastRequestDirection: 'Outcamp', lastCallRealtimeStatus: 'Hold' },
    'outbound hold',
    'Hold',
  ],
  [
    'an unanswered call',
    { ...call, ...outbound, lastCallState: 'Unanswered' },
    'outbound muted',
    null,
  ],
  ['a voicemail', { ...call, isVoicemail: true }, 'voicemail missed', null],
  ['a sent message', { ...message, ...outbound }, 'text message', 'sent'],
  [
    'pictures',
    { ...message, lastMessageAttachmentCount: 3, lastMessageAttachmentType: 0 },
    'image message',
    null,
  ],
  [
    'a hidden message, even if it was sent',
    { ...message, ...outbound, lastMessageText: undefined },
    'hidden message',
    null,
  ],
  ['a draft after a call', { ...call, draft }, 'text message', 'sent'],
])('shows the right badge and mark for %s', (_, fields, badge, mark) => {
  const interaction = { id: '1', ...fields };
  // Joins the values in the order in which the badge is created, so `icon` has to stay before
  // `look`. A missing badge would give an empty string.
  expect(Object.values(getRequestBadge(interaction) ?? {}).join(' ')).toBe(badge);
  expect(getActivityMark(interaction)).toBe(mark);
});
