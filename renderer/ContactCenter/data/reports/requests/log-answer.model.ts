/*
 * Converts items of the call log and the message log to report rows. For each log, a table maps
 * column ids to readers, and `toReportData` runs the readers of the requested columns on each
 * item. Readers may throw on invalid data, because `toNode` catches the error for each cell and
 * the rest of the row survives. Some readers are built from others, so the recording cell carries
 * the same owner, participants and contact as the columns of those names.
 */
import { keyBy } from '@core/utils/array-utils.model';
import { readIso } from '@core/utils/date-utils.model';
import { fileExtension, isImageFile } from '@core/utils/file-utils.model';
import { assertDefined } from '@core/utils/value-utils.model';
import { DateTime } from 'luxon';
import { SystemDispositionId } from '../../dispositions/disposition.model';
import type { CallState, RequestDirection } from '../../interactions/request.model';
import {
  type AttachmentsValue,
  type CallRecordContext,
  type CallRecordValue,
  type LogCell,
  type LogCellValues,
  type ParticipantCallStatus,
  type ParticipantRole,
  type ReportParticipant,
  withContext,
} from '../log-cells.model';
import type { CallLogColumnId } from '../profiles/call-log-profile.model';
import type { MessageLogColumnId } from '../profiles/message-log-profile.model';
import type { ReportData, ReportNode } from '../report.model';
import { logSystemDispositions } from './log-condition.model';
import type {
  CallLogItem,
  LogAgent,
  LogOwner,
  LogStatistics,
  MessageLogItem,
} from './log-items.model';
import { translate } from './translate.model';

type CellReaders<Item, Id extends string = string> = Readonly<Record<Id, (item: Item) => LogCell>>;

/**
 * Translates a single value with the list function `translate`. An unknown value throws, which
 * leaves the cell empty instead of showing a raw name from the log.
 */
const translateOne = <Result>(
  value: string | null | undefined,
  table: Readonly<Record<string, Result>>,
  noun: string,
): Result => assertDefined(translate([assertDefined(value)], table, noun)?.[0]) as Result;

const callDirections: Record<string, RequestDirection> = {
  INCOMING: 'Inbound',
  // The service places the call, but the client has asked for it.
  CALLBACK: 'Inbound',
  INTERNAL: 'Internal',
  OUTGOING: 'Outbound',
  OUTCAMP: 'Outbound',
};
/**
 * Messages name their origins differently from calls, so they need a table of their own.
 */
const messageDirections: Record<string, RequestDirection> = {
  INBOUND: 'Inbound',
  OUTBOUND: 'Outbound',
};
/**
 * Three states are shown as missed. After this translation a voicemail can't be recognized any
 * more, so `getRecord` looks at the original state.
 */
const callStates: Record<string, CallState> = {
  CONNECTED: 'Connected',
  DROPPED: 'Dropped',
  MISSED: 'Missed',
  NO_ANSWER: 'Missed',
  VOICE_MAIL: 'Missed',
};
/**
 * A status without an entry doesn't throw: `toParticipant` turns it into `OTHER`.
 */
const participantStatuses: Record<string, ParticipantCallStatus> = {
  ACCESS_DENIED: 'ACCESS_DENIED',
  AGENT_BUSY: 'AGENT_BUSY',
  AGENT_DND: 'AGENT_DND',
  AGENT_DECLINED: 'AGENT_DECLINED',
  NONE: 'AGENT_NO_RESPONSE',
  AGENT_NO_RESPONSE: 'AGENT_NO_RESPONSE',
  AGENT_UNREACHABLE: 'AGENT_NONEXISTENT',
  CONNECTED: 'CONNECTED',
  CLIENT_ABANDONED: 'CONTACT_ABANDONED',
  INSUFFICIENT_FUNDS: 'INSUFFICIENT_FUNDS',
  SERVER_FAILURE: 'SERVER_ERROR',
};
/**
 * Reverses `logSystemDispositions`, to find the disposition id for a name in the log.
 */
const systemDispositionIds = keyBy(
  Object.values(SystemDispositionId),
  (id) => logSystemDispositions[id],
);

/** For calls outside campaigns, the campaign id is missing or consists of zeros. */
const normalizeCampaignId = (id: string | null | undefined): string | null =>
  id && !/^[0-]+$/.test(id) ? id : null;

/**
 * `data` can be a guid or a phone number, so `getParticipants` compares it with both. The type
 * `EMPTY` means no owner, whatever `data` contains.
 */
const getOwner = (owner: LogOwner | null | undefined): string | null =>
  owner?.resultType === 'EMPTY' ? null : (owner?.data ?? null);

function toParticipant({ guid, role, phone, callStatus }: LogAgent): ReportParticipant {
  // This is only logged. The participant stays in the list with the status `OTHER`.
  if (!callStatus) console.error('[toParticipant]: participant does not contain call');
  return {
    id: guid ?? '',
    role: (role ?? 'NOT_DIALED') as ParticipantRole,
    phone: phone ?? undefined,
    callStatus: participantStatuses[callStatus ?? ''] ?? 'OTHER',
  };
}

/**
 * Returns everybody who took part in the call, except its owner. If nobody answered, returns the
 * employees whose phones rang.
 */
function getParticipants({ agents, callOwnerInfo }: CallLogItem): ReportParticipant[] {
  const ownerGuidOrPhone = getOwner(callOwnerInfo);
  // Without the null check, a call without an owner would lose the agents whose guid or phone is
  // null.
  const isOwner = ({ guid, phone }: LogAgent) =>
    ownerGuidOrPhone !== null && (guid === ownerGuidOrPhone || phone === ownerGuidOrPhone);
  return (agents ?? [])
    .filter((agent) => agent.role !== 'NOT_DIALED' && !isOwner(agent))
    .map(toParticipant);
}

/**
 * Returns the time in UTC, because converting it for every row would be slow. Only the cells that
 * are shown convert it to the user's time zone.
 */
const getCreation = ({ created }: { created?: string | null }) =>
  readIso(assertDefined(created), { zone: 'utc' });

const getCallDirection = ({ callInfo }: CallLogItem) =>
  translateOne(callInfo?.origin, callDirections, 'call origin');
/**
 * Relies on the order of the agents: in an internal call, the second one is the contact. With
 * `ann` before `bob`, the contact is `bob`.
 */
const getCallContact = ({ callInfo, agents, client }: CallLogItem) =>
  (callInfo?.origin === 'INTERNAL' ? agents?.[1]?.guid : client?.address) ?? undefined;
const getTraceId = ({ requestGuid, callInfo }: CallLogItem) =>
  withContext(assertDefined(requestGuid), { telephonyId: callInfo?.telephonyId ?? undefined });

function getResult({ callInfo, flags }: CallLogItem): LogCellValues['callResult'] {
  const state = translateOne(flags?.state, callStates, 'state');
  // Reads the table directly, so an unknown origin counts as not inbound and the result is still
  // shown.
  const isInbound = callDirections[assertDefined(callInfo?.origin)] === 'Inbound';
  const isCampaign = normalizeCampaignId(callInfo?.campaignId) !== null;
  // A connected call is `Accepted` if it came from `INCOMING` or `CALLBACK`, and stays `Connected`
  // for `OUTCAMP`. A missed call is `Missed` in either direction.
  return withContext(state === 'Connected' && isInbound ? 'Accepted' : state, { isCampaign });
}

/** Returns undefined if the voicemail still exists. `removed` is then missing or before 1970. */
function getVoicemailDeletionTime({ voiceMailInfo }: CallLogItem): string | undefined {
  const removed = voiceMailInfo?.removed;
  // An unreadable date gives NaN, which isn't greater than 0, so the voicemail counts as not
  // deleted.
  return removed && DateTime.fromISO(removed).toMillis() > 0 ? removed : undefined;
}

function getRecord(item: CallLogItem): LogCellValues['recording'] {
  const { callInfo, voiceMailInfo, flags } = item;
  // `||` also skips empty ids, which `??` would keep.
  const url = callInfo?.recordingId || voiceMailInfo?.recordingId || '';
  const voicemailDeleted = getVoicemailDeletionTime(item);
  // A deleted voicemail may have no recording any more, but its cell must still tell when and by
  // whom it was deleted.
  if (!url && !voicemailDeleted) return undefined;
  const voicemail = flags?.state === 'VOICE_MAIL';
  // A voicemail and a recorded conversation keep their durations in different places. A duration
  // of 0 is treated below like a missing one.
  const duration = voicemail ? voiceMailInfo?.duration : callInfo?.recordingDuration;
  const record: CallRecordValue = {
    voicemail,
    url,
    durationSeconds: duration || undefined,
    transcription: voiceMailInfo?.text ?? undefined,
    voicemailDeleted,
    voiceMailDeleteByName: voiceMailInfo?.whoRemoved ?? undefined,
    voiceMailDeleteByGuid: voiceMailInfo?.whoRemovedId ?? undefined,
  };
  // These calls can throw too. An unknown origin, for example, empties the recording cell as well
  // as the direction cell.
  const callDetails: CallRecordContext = {
    callStart: getCreation(item),
    direction: getCallDirection(item),
    owner: getOwner(item.callOwnerInfo),
    participants: getParticipants(item),
    requestGuid: getTraceId(item),
    contact: getCallContact(item),
  };
  return withContext(record, callDetails);
}

/** The log shows an agent disposition only if the call's system disposition is in this list. */
const dispositionsWithAgentChoice = ['NORMAL', 'INSUFFICIENT_FUNDS'];

function getAgentDisposition({ callInfo }: CallLogItem): LogCellValues['disposition'] {
  const campaignId = normalizeCampaignId(callInfo?.campaignId);
  // Undefined means that the call has no campaign. A campaign call without a disposition returns
  // null together with its campaign id instead.
  if (campaignId === null) return undefined;
  const systemDisposition = assertDefined(callInfo?.systemDisposition);
  const hasAgentChoice = dispositionsWithAgentChoice.includes(systemDisposition);
  // With the system disposition `CLIENT_BUSY`, an agent disposition `sale` in the log isn't shown.
  const agentDisposition = hasAgentChoice ? callInfo?.agentDisposition : null;
  return withContext(agentDisposition || null, { campaignId });
}

function getWorkgroup({ callInfo }: CallLogItem): LogCellValues['queue'] {
  // Only the first group is shown. Without groups, the cell is undefined.
  const [group] = callInfo?.groups ?? [];
  return group && { name: group.name ?? '', guid: group.groupGuid ?? '' };
}

const getNote = ({ comment }: CallLogItem | MessageLogItem) => (comment ? { text: comment } : null);

/**
 * `??` keeps a time of 0, so it remains distinct from a missing time.
 */
const getTime = (key: keyof LogStatistics) => (item: CallLogItem) =>
  item.statistics?.[key] ?? undefined;

/**
 * The type demands a reader for each `CallLogColumnId`, so a new column doesn't compile until it
 * has one here.
 */
const callLogCellReaders: CellReaders<CallLogItem, CallLogColumnId> = {
  callStart: getCreation,
  // The end is calculated: a call created at 10:00:00 with a duration of 90 seconds ends at
  // 10:01:30. Without a duration, it equals the start.
  callEnd: (item) => getCreation(item).plus({ seconds: item.callInfo?.duration ?? 0 }),
  direction: getCallDirection,
  result: getResult,
  contact: getCallContact,
  owner: ({ callOwnerInfo }) => getOwner(callOwnerInfo),
  participants: getParticipants,
  businessNumber: ({ callInfo }) => callInfo?.businessNumber ?? undefined,
  callRecord: getRecord,
  note: getNote,
  campaign: ({ callInfo }) => normalizeCampaignId(callInfo?.campaignId),
  workgroup: getWorkgroup,
  // Unlike an unknown origin or state, an unknown disposition has a fallback and doesn't empty the
  // cell.
  systemDisposition: ({ callInfo }) =>
    systemDispositionIds.get(assertDefined(callInfo?.systemDisposition)) ??
    SystemDispositionId.noAgentRoute,
  agentDisposition: getAgentDisposition,
  total: ({ callInfo }) => assertDefined(callInfo?.duration),
  greetingsTimeInSec: getTime('greetingsTime'),
  handleTimeInSec: getTime('handleTime'),
  holdTimeInSec: getTime('holdTime'),
  previewTimeInSec: getTime('previewTime'),
  talkTimeInSec: getTime('talkTime'),
  waitTimeInSec: getTime('waitTime'),
  transferTimeInSec: getTime('transferWaitTime'),
  dialTimeInSec: getTime('dialTime'),
  requestGuid: getTraceId,
};

function getAttachments({ requestGuid, client, messageInfo }: MessageLogItem) {
  const items = (messageInfo?.attachments ?? []).map(({ file, size }) => ({
    fileName: file ?? '',
    size: size ?? 0,
    type: fileExtension(file),
    isImage: isImageFile(file),
  }));
  const [firstFile] = items;
  // Without attachments the cell is null. Past this line `items` has at least one entry, so
  // `every` below can't be true for an empty list.
  if (!firstFile) return null;
  const isImage = items.every((item) => item.isImage);
  // Two pictures give "2 images", and a picture with a PDF gives "2 files". A single file is shown
  // under its own name instead.
  const title = `${items.length} ${isImage ? 'images' : 'files'}`;
  return {
    requestGuid: assertDefined(requestGuid),
    clientAdress: client?.address ?? undefined,
    size: items.reduce((sum, { size }) => sum + size, 0),
    filesTitle: items.length === 1 ? firstFile.fileName : title,
    isImage,
    items,
  } satisfies AttachmentsValue;
}

const messageLogCellReaders: CellReaders<MessageLogItem, MessageLogColumnId> = {
  timeStamp: getCreation,
  direction: ({ messageInfo }) =>
    translateOne(messageInfo?.origin, messageDirections, 'message origin'),
  contact: ({ client }) => client?.address ?? undefined,
  employee: ({ callOwnerInfo }) => getOwner(callOwnerInfo),
  businessNumber: ({ messageInfo }) => messageInfo?.businessNumber ?? undefined,
  segments: ({ messageInfo }) => assertDefined(messageInfo?.numParts),
  message: ({ requestGuid, client, messageInfo }) => ({
    text: messageInfo?.text ?? null,
    contact: client?.address ?? undefined,
    requestGuid: assertDefined(requestGuid),
  }),
  attachments: getAttachments,
  note: getNote,
  requestGuid: ({ requestGuid }) => assertDefined(requestGuid),
};

/** Converts a call or message to a row. If a value is invalid, only its cell stays empty. */
function toNode<Item>(
  cellReaders: CellReaders<Item>,
  columnIds: readonly string[],
  item: Item,
): ReportNode {
  const node: Record<string, LogCell> = {};
  for (const id of columnIds) {
    try {
      const readCell = cellReaders[id];
      // A column id without a reader gives undefined and no error. If the reader throws, the
      // assignment doesn't happen and the node lacks the key.
      node[id] = readCell?.(item);
    } catch (error) {
      console.error(`[LogAnswer.toNode]: ${id}`, error);
    }
  }
  return node;
}

const toReportData =
  <Item>(cellReaders: CellReaders<Item>) =>
  (items: readonly Item[], columnIds: readonly string[]): ReportData => {
    // The contact is a colleague in internal calls, and a client in all others. The contact column
    // needs the direction to know which of the two to show.
    const ids = new Set(columnIds.includes('contact') ? [...columnIds, 'direction'] : columnIds);
    // The set keeps `direction` from being read twice if it was requested along with the contact.
    const nodes = items.map((item) => toNode(cellReaders, [...ids], item));
    return { nodes, requestDate: new Date().toISOString() };
  };

/**
 * The reader tables are bound here, so callers pass only the items and the ids of the columns to
 * fill.
 */
export const mapCallLog = toReportData(callLogCellReaders);
export const mapMessageLog = toReportData(messageLogCellReaders);
