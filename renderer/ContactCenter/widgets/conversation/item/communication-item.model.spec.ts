/*
 * Checks the plain functions behind the conversation's items: how a call is presented, which
 * parties are named, which texts and images are shown, and how an archive is named. The tests
 * share a few sample objects and vary them by spreading into new ones, so no test changes the data
 * of another.
 */
import type { CommunicationItem } from '@data/communications/communication-item.model';
import { AttachmentType } from '@data/interactions/request.model';
import { presentCall } from './call-state.model';
import { getArchiveName, getOpenImages, getTexts } from './communication-item.model';
import { describeParties } from './request-parties.model';

const client = { isClient: true, isMe: false, name: 'Front Desk', number: '+1 (555) 010-2000' };
const agent = { isClient: false, isMe: false, name: 'Ann Lee', number: '+15125550100' };
/**
 * Has neither texts nor attachments, so on its own it stands for a message whose content is
 * missing.
 */
const inbound: CommunicationItem = {
  requestGuid: '1',
  type: 'Message',
  direction: 'Inbound',
  isVoicemail: false,
  isUnread: false,
  time: '2026-03-01T10:00:00Z',
  partyFrom: client,
  partyTo: { ...agent, label: 'Main line' },
  attachments: [],
  availability: 'available',
};
/**
 * Swaps the parties, so the client is now the receiver. `satisfies` checks the shape but keeps the
 * narrower type of the literal.
 */
const outbound = {
  ...inbound,
  direction: 'Outbound',
  partyFrom: agent,
  partyTo: client,
} satisfies CommunicationItem;
const picture = {
  type: AttachmentType.Image,
  fileName: 'a.png',
  fileUrl: '/a.png',
  fileSizeBytes: 1,
  isExpired: false,
};

// The 'Hold' row proves that a status outranks the state: the call is 'Missed' but still shown as
// on hold. The 'Outcamp' row proves that only 'Inbound' changes the mark of a missed call.
it.each([
  ['Inbound', 'Missed', undefined, 'Didn’t connect...', 'inbound-missed'],
  ['Outcamp', 'Missed', undefined, 'Didn’t connect...', 'outbound-missed'],
  ['Inbound', 'Dropped', undefined, 'Dropped call...', 'dropped'],
  ['Inbound', 'Missed', 'Hold', 'Call on hold...', 'hold'],
  ['Inbound', 'Abandoned', undefined, 'Unknown call type', undefined],
] as const)('shows a call that is %s, %s and %s', (direction, state, status, text, mark) => {
  expect(presentCall(direction, state, status)).toEqual({ text, ...(mark && { mark }) });
});

it.each<[string, CommunicationItem, object]>([
  ['nothing if both sides have only one number', inbound, {}],
  [
    'the numbers if both sides have several',
    {
      ...inbound,
      partyFrom: { ...client, numberIndex: 2 },
      clientNumbersCount: 2,
      businessNumbersCount: 2,
    },
    { numberIndex: 2, businessNumber: 'Main line' },
  ],
  ['the colleague who sent the message', outbound, { sender: 'Ann Lee' }],
  ['the user as "me"', { ...outbound, partyFrom: { ...agent, isMe: true } }, { sender: 'me' }],
  ['nothing for a campaign call', { ...outbound, direction: 'Outcamp' }, {}],
])('shows of the parties: %s', (_, item, expected) => {
  // Compares just these three fields. `toEqual` ignores undefined properties, so an expected `{}`
  // means that all three are undefined.
  const { sender, numberIndex, businessNumber } = describeParties(item);
  expect({ sender, numberIndex, businessNumber }).toEqual(expected);
});

it('hides texts that the user may not read, and shows no empty bubble beside a file', () => {
  expect(getTexts({ ...inbound, messageText: ['Hello'] })).toEqual(['Hello']);
  expect(getTexts({ ...inbound, messageText: ['Hello'], availability: 'unknown' })).toEqual([null]);
  // With no text and no attachment, one null remains, so the item still gets a bubble. In the next
  // case the picture is the content, so the list is empty.
  expect(getTexts(inbound)).toEqual([null]);
  expect(getTexts({ ...inbound, attachments: [picture] })).toEqual([]);
});

it('only shows images in the gallery that have not expired', () => {
  const expired = { ...picture, isExpired: true };
  const file = { ...picture, type: AttachmentType.File };
  // The first entry fails only because it is expired, the second only because of its type, so each
  // condition is tested separately.
  const attachments = [expired, file, picture];
  expect(getOpenImages({ ...inbound, attachments })).toEqual([picture]);
});

it('names an archive after the client, or after the number if there is no name', () => {
  expect(getArchiveName(inbound)).toBe('Front_Desk.zip');
  expect(getArchiveName(outbound)).toBe('Front_Desk.zip');
  // Removes both names, because the agent's name would otherwise be used before any number. The
  // client comes first for an inbound message, and its number loses the spaces, brackets and
  // hyphen.
  const [partyFrom, partyTo] = [client, agent].map((party) => ({ ...party, name: undefined }));
  expect(getArchiveName({ ...inbound, partyFrom: partyFrom!, partyTo: partyTo! })).toBe(
    '+15550102000.zip',
  );
});
