/*
 * Writes entries of the log as CSV text, with one table of columns for calls and another for
 * messages. Each column combines its heading, the field that selects it and a function that reads
 * the cell from an entry. `toFile` binds such a table and returns a writer, which keeps the
 * columns whose fields are requested and applies them to every entry. Both exports accept a mixed
 * log and pick out the entries of their own kind first.
 */
import { toCsv } from '../http/csv.ts';
import { GENERAL_VOICEMAIL_BOX_ID } from '../scenario/call-owner.ts';
import { systemDispositions } from '../scenario/dispositions.ts';
import { type Scenario } from '../scenario/scenario.ts';
import { formatDuration, formatNumberOfCompany, formatPhone, formatTime } from './export-texts.ts';
import { type CallItem, isCallItem, type LogItem, type MessageItem } from './log-items.ts';

/**
 * Without a time zone, `formatTime` falls back to UTC.
 */
type Context = { scenario: Scenario; timezone?: string };
/** The exported file contains the column only if the page requests `field`. */
type Column<Item> = [head: string, field: string, read: (item: Item, context: Context) => string];

/**
 * Used for both calls and messages. An origin that isn't listed leaves the cell empty.
 */
const directions: Record<string, string> = {
  INCOMING: 'Inbound',
  CALLBACK: 'Inbound',
  INBOUND: 'Inbound',
  INTERNAL: 'Internal',
  OUTGOING: 'Outbound',
  OUTCAMP: 'Outbound',
  OUTBOUND: 'Outbound',
};
/**
 * All other states are exported as "Didn’t connect", which is the fallback in the column below.
 */
const results: Record<string, string> = {
  CONNECTED: 'Connected call',
  DROPPED: 'Dropped call',
};

/**
 * `seconds` moves the time forward. A call created at 10:00:00 with a duration of 90 ends at
 * 10:01:30. The columns for the start time leave it at 0.
 */
const readTime = ({ created }: LogItem, { timezone }: Context, seconds = 0): string =>
  formatTime(new Date(Date.parse(created) + seconds * 1000), timezone);

/**
 * The name comes from the contact that has this phone number. Without a contact only the number
 * remains, and the last `trim` removes the space before it.
 */
function readContact({ client }: LogItem, { scenario }: Context): string {
  const number = client.address ?? '';
  const { firstName = '', lastName = '' } = scenario.contacts.findByPhone(number) ?? {};
  return `${firstName} ${lastName}`.trim().concat(' ', formatPhone(number)).trim();
}

/**
 * The owner can be the general voicemail box, an agent or a phone number, and is checked in this
 * order. A value that matches neither of the first two is treated as a phone number.
 */
function readOwner({ callOwnerInfo, agents }: LogItem): string {
  const { data } = callOwnerInfo;
  if (data === GENERAL_VOICEMAIL_BOX_ID) return 'General voicemail box';
  return agents.find(({ guid }) => guid === data)?.name ?? formatPhone(data ?? '');
}

/**
 * Leaves out agents who weren't dialed and the owner, who has a separate column. The owner can be
 * given by id or by phone number, so both are compared. An agent with an empty name is shown by
 * phone number.
 */
const readParticipants = ({ agents, callOwnerInfo: { data } }: CallItem): string =>
  agents
    .filter(({ role, guid, phone }) => role !== 'NOT_DIALED' && ![guid, phone].includes(data))
    .map(({ name, phone }) => name || formatPhone(phone ?? ''))
    .join(', ');

/**
 * Looks for the campaign among the current ones, then in the archive and finally among former
 * names, so calls can keep a campaign name after the campaign itself is gone.
 */
function readCampaign({ callInfo }: CallItem, { scenario }: Context): string {
  const { campaigns, archived } = scenario.dialer;
  const id = callInfo.campaignId ?? '';
  const name = campaigns.get(id)?.uniqueName ?? archived.get(id)?.name;
  return name ?? scenario.formerNames.get(id) ?? '';
}

/**
 * The log contains `logName`, whereas the file shows the readable name. An unknown disposition
 * gives an empty cell.
 */
const readSystemDisposition = ({ callInfo }: CallItem): string =>
  systemDispositions.find(({ logName }) => logName === callInfo.systemDisposition)?.name ?? '';

const readAgentDisposition = ({ callInfo }: CallItem, { scenario }: Context): string =>
  scenario.dialer.agentDispositions.find(({ guid }) => guid === callInfo.agentDisposition)?.name ??
  '';

/**
 * The key selects both the requested field and the value, so the two can't get out of step.
 */
const timeColumn = (head: string, key: keyof CallItem['statistics']): Column<CallItem> => [
  head,
  `statistics.${key}`,
  ({ statistics }) => formatDuration(statistics[key]),
];

/**
 * The file keeps the order of this list, whatever the order of the requested fields. One field can
 * select several columns: "callInfo.duration" adds both "Call end time" and "Total".
 */
const callColumns: Column<CallItem>[] = [
  ['Call start time', 'created', readTime],
  [
    'Call end time',
    'callInfo.duration',
    (item, context) => readTime(item, context, item.callInfo.duration),
  ],
  ['Direction', 'callInfo.origin', ({ callInfo }) => directions[callInfo.origin] ?? ''],
  ['Result', 'flags.state', ({ flags }) => results[flags.state] ?? 'Didn’t connect'],
  [
    'Contact',
    'client.address',
    (item, context) =>
      item.callInfo.origin === 'INTERNAL'
        ? (item.agents[1]?.name ?? '')
        : readContact(item, context),
  ],
  ['Call owner', 'callOwnerInfo.data', readOwner],
  ['Participants', 'agents.role', readParticipants],
  [
    'Business number',
    'callInfo.businessNumber',
    ({ callInfo }, { scenario }) => formatNumberOfCompany(scenario, callInfo.businessNumber),
  ],
  [
    'Recording',
    'callInfo.recordingId',
    ({ callInfo, voiceMailInfo }) => {
      // Without a recording, the duration of the voicemail is used. A duration of 0 leaves the
      // cell empty instead of showing "00:00:00".
      const seconds = callInfo.recordingDuration ?? voiceMailInfo?.duration;
      return seconds ? formatDuration(seconds) : '';
    },
  ],
  ['Note', 'comment', ({ comment }) => comment ?? ''],
  ['Campaign', 'callInfo.campaignId', readCampaign],
  ['Workgroup', 'callInfo.groups.name', ({ callInfo }) => callInfo.groups[0]?.name ?? ''],
  ['System disposition', 'callInfo.systemDisposition', readSystemDisposition],
  ['Agent disposition', 'callInfo.agentDisposition', readAgentDisposition],
  ['Total', 'callInfo.duration', ({ callInfo }) => formatDuration(callInfo.duration)],
  timeColumn('Handle', 'handleTime'),
  timeColumn('Preview', 'previewTime'),
  timeColumn('Greetings', 'greetingsTime'),
  timeColumn('Dial', 'dialTime'),
  timeColumn('Wait', 'waitTime'),
  timeColumn('Talk', 'talkTime'),
  timeColumn('Hold', 'holdTime'),
  timeColumn('Transfer', 'transferWaitTime'),
  [
    'Trace ID',
    'requestGuid',
    ({ callInfo, requestGuid }) => `${callInfo.telephonyId}:${requestGuid}`,
  ],
];

/**
 * Time, contact and owner are read by the same functions as for calls, because both kinds of
 * entries have these fields.
 */
const messageColumns: Column<MessageItem>[] = [
  ['Timestamp', 'created', readTime],
  ['Direction', 'messageInfo.origin', ({ messageInfo }) => directions[messageInfo.origin] ?? ''],
  ['Contact', 'client.address', readContact],
  ['Employee', 'callOwnerInfo.data', readOwner],
  [
    'Business Number',
    'messageInfo.businessNumber',
    ({ messageInfo }, { scenario }) => formatNumberOfCompany(scenario, messageInfo.businessNumber),
  ],
  ['Segments', 'messageInfo.numParts', ({ messageInfo }) => String(messageInfo.numParts)],
  ['Message', 'messageInfo.text', ({ messageInfo }) => messageInfo.text],
  [
    'Attachments',
    'messageInfo.attachments.file',
    ({ messageInfo }) => messageInfo.attachments.map(({ file }) => file).join(', '),
  ],
  ['Note', 'comment', ({ comment }) => comment ?? ''],
  ['Trace ID', 'requestGuid', ({ requestGuid }) => requestGuid],
];

/**
 * Returns a function that writes log entries to a CSV file. The file contains every column that
 * uses one of the requested `fields`.
 */
const toFile =
  <Item>(columns: Column<Item>[]) =>
  (items: Item[], fields: string[], context: Context): string => {
    // A requested field that no column uses is ignored.
    const wanted = columns.filter(([, field]) => fields.includes(field));
    // The headings are a row of their own, so a log without entries still gives a file with
    // headings.
    return toCsv([
      wanted.map(([head]) => head),
      ...items.map((item) => wanted.map(([, , read]) => read(item, context))),
    ]);
  };

const writeCalls = toFile(callColumns);
const writeMessages = toFile(messageColumns);

export const exportCalls = (items: LogItem[], fields: string[], context: Context): string =>
  writeCalls(items.filter(isCallItem), fields, context);
/**
 * `flatMap` is used instead of a negated `filter` so that the compiler narrows the remaining items
 * to messages.
 */
export const exportMessages = (items: LogItem[], fields: string[], context: Context): string =>
  writeMessages(
    items.flatMap((item) => (isCallItem(item) ? [] : [item])),
    fields,
    context,
  );
