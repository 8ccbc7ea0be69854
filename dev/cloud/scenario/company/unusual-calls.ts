/*
 * Adds one client whose history covers rare cases, such as merged calls, removed voicemails and
 * teams that no longer exist. `addUnusualCalls` picks the people who take part, stores the
 * contact, and then adds the calls through `addCall`, which describes an ordinary connected call
 * and lets each case replace parts of it. Messages with attachments come last. The scenario must
 * already hold its users and workgroups; if too few are found, nothing is added.
 */
import { createCall, toCampaignPart, toFormerAgent } from '../calls.ts';
import { type Contact } from '../contacts.ts';
import { dispositions } from '../dispositions.ts';
import { type Attachment, type Call, type CallAgent, createInboundMessage } from '../journal.ts';
import { type Scenario } from '../scenario.ts';
import { type CallBook } from './call-book.ts';
import { type Dice } from './dice.ts';
import { createPictures, files } from './files.ts';
import { voicemails } from './phrases.ts';
import { FORMER_NUMBER } from './staff.ts';

const MINUTE_IN_MS = 60_000;
const DAY_IN_MS = 24 * 60 * MINUTE_IN_MS;
const COMMENT_LIMIT = 900;
const clientNumber = '+17375558020';
const mainLine = '+15125550100';

/**
 * One pass has 202 characters, so it takes five to exceed the limit of 900. The empty last entry
 * ends each pass with a line break, so the next one starts on its own line.
 */
const longNote = [
  'Asked for three dates in the first week of the month.',
  'The gate is open from 8 to 4; after that call the caretaker.',
  '',
  'Units on the roof: two of 2011, one of 2019. The older ones are loud since the storm.',
  '',
]
  .join('\n')
  .repeat(5)
  .slice(0, COMMENT_LIMIT);

const createAgent = (
  guid: string,
  role: CallAgent['role'],
  { wasConnected = true } = {},
): CallAgent => ({
  ...toFormerAgent(guid, wasConnected),
  role,
});

/** Adds a client with unusual calls and messages, for tests of the reports. */
export function addUnusualCalls(scenario: Scenario, book: CallBook, dice: Dice, now: Date): void {
  const { contacts, journal, formerNames, users, workgroups } = scenario;
  const people = [...users.values()];
  const [formerGuid] = people.filter(({ isDeleted }) => isDeleted).map(({ guid }) => guid);
  // Skips the first eight users, more than the six that `SIGNED_IN_USERS` reserves.
  const [ownerGuid, consultantGuid, mergedGuid, receiverGuid, restingGuid] = people
    .slice(8)
    .map(({ guid }) => guid);
  const [team] = workgroups;
  const [voicemail] = voicemails;
  if (!formerGuid || !ownerGuid || !consultantGuid || !mergedGuid) return;
  if (!receiverGuid || !restingGuid || !team || !voicemail) return;

  // 9 am in Texas, the day before yesterday.
  const morning = new Date(now.getTime() - 2 * DAY_IN_MS).setUTCHours(15, 0, 0, 0);
  const id = contacts.nextId();
  const contact: Contact = {
    id,
    firstName: 'Octavia',
    lastName: 'Ravenscroft',
    comment: null,
    channels: [{ id: `${id}-1`, phone: clientNumber, labels: [] }],
    isAutomatic: false,
    externalContacts: [],
    createdAt: new Date(now.getTime() - 900 * DAY_IN_MS),
    changedAt: new Date(morning + 5 * 60 * MINUTE_IN_MS),
    isDeleted: false,
    importTag: null,
  };
  contacts.put(contact);

  let callIndex = 0;
  // Without a `start`, calls are 10 minutes apart, the first one exactly at `morning`, because the
  // default is evaluated before the counter goes up. `details` is applied last and replaces whole
  // fields, so a case with its own `agents` must also say whether they were connected.
  const addCall = (
    details: Partial<Call>,
    start = morning + callIndex * 10 * MINUTE_IN_MS,
  ): void => {
    callIndex += 1;
    const at = new Date(start);
    // A connected call is answered after 12 seconds and ends 240 seconds later, which matches the
    // length of its recording. Any other call ends after 12 seconds, without an answer time or a
    // recording.
    const isConnected = (details.outcome ?? 'connected') === 'connected';
    const answeredAt = new Date(start + 12_000);
    book.putComplete(
      createCall({
        guid: dice.guid(),
        origin: 'incoming',
        clientNumber,
        businessNumber: mainLine,
        state: 'completed',
        outcome: 'connected',
        at,
        answeredAt: isConnected ? answeredAt : null,
        endedAt: new Date(answeredAt.getTime() + (isConnected ? 240_000 : 0)),
        agents: [toFormerAgent(ownerGuid, isConnected)],
        recording: isConnected ? { file: 'service-call.wav', durationInSec: 240 } : null,
        times: { greeting: 3, preview: 0, hold: 0, transfer: 0, wrapUp: 0 },
        isRead: true,
        ...details,
      }),
    );
  };

  addCall({
    workgroupGuid: team.guid,
    agents: [
      toFormerAgent(ownerGuid),
      createAgent(consultantGuid, 'consultant'),
      createAgent(mergedGuid, 'merged'),
      createAgent(receiverGuid, 'transferReceiver', { wasConnected: false }),
    ],
    rung: [
      { guid: formerGuid, result: 'declined' },
      { guid: restingGuid, result: 'doNotDisturb' },
    ],
    outsiders: [{ name: 'Luis, plumber on call', phone: '+15125550190', role: 'merged' }],
    comment: longNote,
  });
  const unanswered: Partial<Call> = { workgroupGuid: team.guid, agents: [] };
  // The workgroup's third to fifth members. With enough users, these are users 10, 15 and 20,
  // since `createWorkgroups` gives the first workgroup every fifth one.
  const rung = team.memberGuids
    .slice(2, 5)
    .map((guid) => ({ guid, result: 'noResponse' as const }));
  const message = { ...voicemail, removed: null };
  addCall({ ...unanswered, outcome: 'voiceMail', rung, voicemail: message });
  addCall({
    ...unanswered,
    outcome: 'voiceMail',
    rung,
    agents: [createAgent(receiverGuid, 'voicemailReceiver', { wasConnected: false })],
    voicemail: message,
  });
  // This fourth call starts 30 minutes after `morning`, so its voicemail is removed an hour later.
  const removed = { byGuid: formerGuid, at: new Date(morning + 90 * MINUTE_IN_MS) };
  addCall({ outcome: 'voiceMail', voicemail: { ...voicemail, removed } });
  // The client hung up during the greeting.
  addCall({ outcome: 'missed', agents: [] });
  // The client was forwarded to an external number.
  addCall({
    agents: [],
    outsiders: [{ name: 'Night service', phone: '+15125550191', role: 'owner' }],
  });
  // The number was still in use then: `createNumbers` dates its deletion 24 hours before `now`,
  // and this call is from the day before.
  addCall({ agents: [toFormerAgent(formerGuid)], businessNumber: FORMER_NUMBER });

  // Newly drawn guids, so no workgroup or campaign has them. Their names can only be found in
  // `formerNames`.
  const [formerTeam, formerCampaign] = [dice.guid(), dice.guid()];
  formerNames.set(formerTeam, 'Night shift');
  formerNames.set(formerCampaign, 'Ducts "before & after"');
  addCall({ workgroupGuid: formerTeam });
  addCall({
    origin: 'outcamp',
    campaign: {
      ...toCampaignPart(formerCampaign),
      systemDispositionId: String(dispositions.connected.id),
    },
  });
  // Some metrics weren't recorded yet at the time of this call, so the call log can't show them.
  addCall({}, Date.parse('2024-02-20T15:00:00Z'));

  const attachments: Attachment[][] = [
    files.slice(0, 1),
    [...files.slice(4, 6), ...createPictures(1)],
    [...files, ...createPictures(4)],
  ];
  attachments.forEach((list, index) => {
    const received = createInboundMessage(clientNumber, mainLine, longNote.slice(0, 420), list);
    // The messages begin 3 hours after `morning`, later than the regular calls, and end before the
    // contact's `changedAt` at 5 hours.
    const at = new Date(morning + (180 + index) * MINUTE_IN_MS);
    journal.put({ ...received, guid: dice.guid(), at, isRead: true, comment: longNote });
  });
}
