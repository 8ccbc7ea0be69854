/*
 * Adds clients that strain the layout: many phone numbers, no phone number, very long names and
 * comments, links to other systems, and messages with many pictures. `addUnusualClients` turns the
 * entries of `clients` into contacts and stores them, then attaches messages, calls and a campaign
 * record to three of them. Messages and calls are linked to their contact only by phone number.
 * The dialer's campaigns must exist beforehand if a record is to be replaced.
 */
import { createCall, toFormerAgent } from '../calls.ts';
import { type Dialer } from '../campaigns.ts';
import { type Channel, type Contact, phonesOf } from '../contacts.ts';
import { type Attachment, type Call, createInboundMessage } from '../journal.ts';
import { type Scenario } from '../scenario.ts';
import { type User } from '../users.ts';
import { type CallBook } from './call-book.ts';
import { createPictures, files, invoice } from './files.ts';
import { voicemails } from './phrases.ts';

const HOUR_IN_MS = 3600_000;
const COMMENT_LIMIT = 900;
const businessNumber = '+15125550100';

type ClientDetails = Partial<Contact> & { phones: string[]; email?: string };
/**
 * `numbersFrom(8001, 7)` gives +17375558001 to +17375558007. `first` needs four digits to make a
 * complete number. Keep the ranges apart, also from the number in `unusual-calls.ts`:
 * `ContactBook` assigns a shared number to the contact that was stored last.
 */
const numbersFrom = (first: number, count: number): string[] =>
  Array.from({ length: count }, (_, index) => `+1737555${first + index}`);

/**
 * 149 characters with the space at the end, which separates the repetitions. Six of them have 894
 * characters, so the seventh is needed to fill the limit of 900.
 */
const longComment =
  'Owns eleven apartments in three buildings, each with a unit of another make and year. Keys are with the caretaker, who is there from seven to three. ';

const clients: ClientDetails[] = [
  { firstName: 'Rosalind', lastName: 'Sevenoaks', phones: numbersFrom(8001, 7) },
  { firstName: 'Ines', lastName: 'Mailer', phones: [], email: 'ines.mailer@mail.example' },
  {
    firstName: 'Wolfeschlegelsteinhausen-Bergerdorff Alexandrina Theodora',
    lastName: 'von Hohenlohe-Waldenburg-Schillingsfürst de la Fontaine',
    phones: numbersFrom(8011, 1),
  },
  {
    firstName: 'Conrad',
    lastName: 'Wordsworth',
    phones: numbersFrom(8012, 1),
    comment: longComment.repeat(7).slice(0, COMMENT_LIMIT),
  },
  { firstName: 'Trinity', lastName: 'Holloway', phones: numbersFrom(8013, 1) },
  { firstName: 'Beatrix', lastName: 'Fotheringham', phones: numbersFrom(8014, 1) },
];

/**
 * Takes `phones` and `email` out of the details, because a contact keeps them as channels. The
 * remaining details come last and replace the defaults. The ids of the channels derive from the
 * contact's id, such as "50001-1" for the first phone and "50001-mail" for the e-mail address.
 */
const toContact = (
  id: string,
  { phones, email, ...details }: ClientDetails,
  createdAt: Date,
): Contact => {
  const channels: Channel[] = phones.map((phone, index) => ({
    id: `${id}-${index + 1}`,
    phone,
    labels: [],
  }));
  return {
    id,
    firstName: '',
    lastName: '',
    comment: null,
    channels: [...channels, ...(email ? [{ id: `${id}-mail`, email, labels: [] }] : [])],
    isAutomatic: false,
    externalContacts: [],
    createdAt,
    changedAt: createdAt,
    isDeleted: false,
    importTag: null,
    ...details,
  };
};

/**
 * Creates messages with files and with 2 to 12 pictures. The page arranges the pictures differently
 * depending on their number.
 */
const createMessages = (from: string, now: Date) => {
  const contents: [text: string, attachments: Attachment[]][] = [
    ...[2, 3, 4, 5, 6, 7, 8, 9, 10, 12].map((count): [string, Attachment[]] => [
      `${count} pictures of the attic`,
      createPictures(count),
    ]),
    ['All that I have on paper', files],
    ['', [invoice]],
    ['From last year', createPictures(3).map((picture) => ({ ...picture, isExpired: true }))],
  ];
  // The messages are an hour apart, oldest first. With 13 of them, the first was sent 13 + 2 - 0 =
  // 15 hours ago and the last 3 hours ago.
  return contents.map(([text, attachments], index) => ({
    ...createInboundMessage(from, businessNumber, text, attachments),
    at: new Date(now.getTime() - (contents.length + 2 - index) * HOUR_IN_MS),
    isRead: true,
  }));
};

/**
 * Covers the states of a sound: a normal recording, a missing one, one with a shorter duration,
 * and a removed voicemail. The calls took place 29 to 26 hours ago, before the oldest message from
 * `createMessages`.
 */
function createCallsWithSounds(clientNumber: string, user: User, now: Date): Call[] {
  const [voicemail = { file: '', durationInSec: 0, text: '' }] = voicemails;
  const createCallAt = (hoursAgo: number, details: Partial<Call>): Call => {
    const at = new Date(now.getTime() - hoursAgo * HOUR_IN_MS);
    return createCall({
      origin: 'incoming',
      clientNumber,
      businessNumber,
      state: 'completed',
      outcome: 'connected',
      at,
      answeredAt: at,
      endedAt: new Date(at.getTime() + voicemail.durationInSec * 1000),
      agents: [toFormerAgent(user.guid)],
      isRead: true,
      ...details,
    });
  };
  const missingRecording = { file: 'no longer kept.wav', durationInSec: 42 };
  // The same sound file as in the first call, but listed with 2.4 seconds instead of 9.5.
  const shortRecording = { ...voicemail, durationInSec: 2.4 };
  const removedVoicemail = { ...voicemail, removed: { byGuid: user.guid, at: now } };
  return [
    createCallAt(29, { recording: voicemail }),
    createCallAt(28, { recording: missingRecording }),
    createCallAt(27, { recording: shortRecording }),
    createCallAt(26, {
      outcome: 'voiceMail',
      answeredAt: null,
      voicemail: removedVoicemail,
    }),
  ];
}

/** Adds unusual clients, such as one with a very long name, for tests of the layout. */
export function addUnusualClients(scenario: Scenario, book: CallBook, user: User, now: Date): void {
  const { contacts, journal } = scenario;
  const createdAt = new Date(now.getTime() - 400 * 24 * HOUR_IN_MS);
  const unusualContacts = clients.map((client) => toContact(contacts.nextId(), client, createdAt));
  // The first names serve as keys here. If one of the three is renamed in `clients`, the function
  // returns early and adds none of the clients.
  const findContact = (wantedName: string) =>
    unusualContacts.find(({ firstName }) => firstName === wantedName);
  const contactWithSevenNumbers = findContact('Rosalind');
  const contactInCrm = findContact('Trinity');
  const contactWithPictures = findContact('Beatrix');
  if (!contactWithSevenNumbers || !contactInCrm || !contactWithPictures) return;
  // Has to happen before the contacts are stored, because `put` receives a copy, which a later
  // assignment to this object wouldn't reach.
  contactInCrm.externalContacts = (['HubSpot', 'SalesForce', 'Zoho'] as const).map(
    (system, index) => ({
      system,
      fullName: 'Trinity Holloway',
      link: `https://${system.toLowerCase()}.example/contacts/2041`,
      connectedAt: new Date(createdAt.getTime() + index * HOUR_IN_MS),
    }),
  );
  // `toContact` sets `changedAt` to the creation date, 400 days ago. The copy replaces it with the
  // current time.
  unusualContacts.forEach((contact) => contacts.put({ ...contact, changedAt: now }));

  const [senderNumber = ''] = phonesOf(contactWithPictures);
  createMessages(senderNumber, now).forEach((message) => journal.put(message));
  // The last of the seven numbers, +17375558007, so the calls belong to a number far down in the
  // contact's list.
  const seventhNumber = phonesOf(contactWithSevenNumbers).at(-1) ?? '';
  createCallsWithSounds(seventhNumber, user, now).forEach((call) => book.put(call));
  putIntoFirstRecord(contactInCrm, scenario.dialer);
}

/**
 * Replaces the person in the first record of the first campaign with this contact. The contact's
 * card then shows the notes of that record.
 */
function putIntoFirstRecord(contact: Contact, { campaigns, recordLists }: Dialer): void {
  // Follows the first campaign to its first record list and that list's first row. If the list has
  // no rows, nothing is replaced. Otherwise the row is changed in place, so the dialer's own list
  // shows the contact without being stored again.
  const [campaign] = campaigns.values();
  const [firstRecord] = recordLists.get(campaign?.recordLists[0] ?? '')?.rows ?? [];
  if (!firstRecord) return;
  firstRecord.firstName = contact.firstName;
  firstRecord.lastName = contact.lastName;
  firstRecord.phones = phonesOf(contact);
}
