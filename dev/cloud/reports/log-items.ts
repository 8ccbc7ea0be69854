/*
 * Turns calls and messages from the scenario's journal into the plain objects that the log queries
 * select from and filter on. `toCallItem` and `toMessageItem` are the entry points, and both start
 * from the fields of `toCommon`. A call also gathers its participants, owner, groups and times,
 * and the small tables translate the journal's words into the enum values of the log schema. The
 * reader matters only for calls, where it decides whether the recording and the voicemail appear.
 */
import { recordingPath, voicemailPath, type Reader } from '../records/communication-records.ts';
import { timesOf } from '../scenario/call-times.ts';
import { findOwner, GENERAL_VOICEMAIL_BOX_ID } from '../scenario/call-owner.ts';
import { type Call, type CallAgent, type Message, type RungAgent } from '../scenario/journal.ts';
import { nameWorkgroup, type Scenario } from '../scenario/scenario.ts';
import { getFullName } from '../scenario/users.ts';
import { dispositionOf, EMPTY_GUID } from './rows.ts';

const SMS_LENGTH = 160;
/** The removal date that the service sends for voicemails that nobody has removed. */
const NOT_REMOVED = '0001-01-01T00:00:00Z';

const states = {
  connected: 'CONNECTED',
  missed: 'MISSED',
  voiceMail: 'VOICE_MAIL',
  dropped: 'DROPPED',
  noAnswer: 'NO_ANSWER',
};
const roles = {
  owner: 'OWNER',
  consultant: 'CONSULTANT',
  merged: 'MERGED',
  transferReceiver: 'TRANSFER_RECEIVER',
  voicemailReceiver: 'VOICE_MAIL_RECEIVER',
};
/**
 * The `Record` type ties this table to the journal: a new result for a rung agent fails type
 * checking until it has a status here.
 */
const results: Record<RungAgent['result'], string> = {
  noResponse: 'AGENT_NO_RESPONSE',
  declined: 'AGENT_DECLINED',
  busy: 'AGENT_BUSY',
  doNotDisturb: 'AGENT_DND',
  abandoned: 'CLIENT_ABANDONED',
  notDialed: 'NONE',
};
/** The log can show only these dispositions for an agent. All others become "OTHER_REASON". */
const campaignResults = new Set([
  'ACCESS_DENIED',
  'AGENT_ABANDONED',
  'AGENT_BUSY',
  'AGENT_DECLINED',
  'AGENT_DND',
  'AGENT_NO_RESPONSE',
  'AGENT_UNREACHABLE',
  'BLOCKED_BY_DNC',
  'BLOCKED_BY_FDNC',
  'CLIENT_ABANDONED',
  'CLIENT_BUSY',
  'CLIENT_NO_RESPONSE',
  'DROPPED_BY_CONTACT',
  'INSUFFICIENT_FUNDS',
  'SERVER_FAILURE',
  'WRONG_NUMBER',
  'ANTISPAM_BLOCKED',
]);

/**
 * A null or unknown guid gives an empty string, so callers get a string in every case.
 */
const nameOf = ({ users }: Scenario, guid: string | null): string => {
  const user = users.get(guid ?? '');
  return user ? getFullName(user) : '';
};

/**
 * The type tells how to read `data`: a guid for a user, a phone for an owner outside. Without an
 * owner, `data` is null and the type is "EMPTY".
 */
const toOwner = (owner: { id: string; isOutside: boolean } | null) => ({
  data: owner?.id ?? null,
  resultType: owner ? (owner.isOutside ? 'EXTERNAL_PHONE' : 'GUID') : 'EMPTY',
});

/**
 * The order of the checks matters. A connected agent is "CONNECTED" whatever happened to the call,
 * and outside campaigns any other agent gave no response. In a campaign, the call's own
 * disposition decides, so "ANSWERING_MACHINE", which is not in `campaignResults`, becomes
 * "OTHER_REASON".
 */
const resultOf = (call: Call, { wasConnected }: CallAgent): string => {
  if (wasConnected) return 'CONNECTED';
  if (!call.campaign) return results.noResponse;
  const result = dispositionOf(call).logName;
  return campaignResults.has(result) ? result : 'OTHER_REASON';
};

/**
 * Joins three lists in a fixed order: the call's agents, those who were only rung, then people
 * outside. Outsiders are the only ones with a phone, and they have no guid, so a search by guid
 * can't find them.
 */
const toAgents = (scenario: Scenario, call: Call) => [
  ...call.agents.map((agent) => ({
    guid: agent.guid,
    name: nameOf(scenario, agent.guid),
    wasConnected: agent.wasConnected,
    role: roles[agent.role],
    phone: null,
    callStatus: resultOf(call, agent),
  })),
  ...call.rung.map(({ guid, result }) => ({
    guid,
    name: nameOf(scenario, guid),
    wasConnected: false,
    role: result === 'notDialed' ? 'NOT_DIALED' : roles.owner,
    phone: null,
    callStatus: results[result],
  })),
  ...call.outsiders.map(({ name, phone, role }) => ({
    guid: null,
    name,
    wasConnected: true,
    role: roles[role],
    phone,
    callStatus: 'CONNECTED',
  })),
];

/** Returns the call's voicemail. If there is none, returns the transcript of the recording. */
function toVoicemailOrTranscript(scenario: Scenario, call: Call, { origin }: Reader) {
  // Checks no rights itself, so call it only for a reader who may hear the call, as `toCallItem`
  // does.
  const { guid, voicemail, recording, agents } = call;
  const { removed, durationInSec } = voicemail ?? {};
  const transcript = voicemail?.text ?? recording?.text;
  // Compares with undefined, so an empty text still produces an entry.
  if (transcript === undefined) return null;
  // The box is that of the agent who received the voicemail, else the call owner's, else the
  // general one. For a mere transcript, the box and the recording id stay empty, which tells it
  // apart from a voicemail.
  const receiver = agents.find(({ role }) => role === 'voicemailReceiver')?.guid;
  return {
    removed: removed?.at.toISOString() ?? NOT_REMOVED,
    text: transcript,
    recordingId: voicemail && `${origin}${voicemailPath}/${guid}.wav`,
    duration: durationInSec ?? null,
    whoRemoved: nameOf(scenario, removed?.byGuid ?? null),
    whoRemovedId: removed?.byGuid ?? null,
    assignedBoxId: voicemail && (receiver ?? findOwner(call)?.id ?? GENERAL_VOICEMAIL_BOX_ID),
  };
}

/**
 * Returns the agent's disposition. An answered campaign call without a disposition gets
 * `EMPTY_GUID`, and any other call gets null.
 */
const agentDispositionOf = ({ campaign, answeredAt }: Call): string | null =>
  campaign?.agentDispositionId ?? (campaign && answeredAt ? EMPTY_GUID : null);

/**
 * Takes only fields that calls and messages share. Without `commented`, both `updated` and
 * `updatedBy` are null, and an empty client number also becomes null.
 */
const toCommon = (
  scenario: Scenario,
  { guid, at, comment, commented, clientNumber }: Call | Message,
) => ({
  id: guid,
  requestGuid: guid,
  created: at.toISOString(),
  comment,
  updated: commented?.at.toISOString() ?? null,
  updatedBy: commented ? { name: nameOf(scenario, commented.byGuid) } : null,
  client: { address: clientNumber || null },
});

/**
 * Gives a list with one group or none. The guid appears twice because the schema selects it as
 * `groupGuid` but filters on `guid`.
 */
const toGroups = (scenario: Scenario, guid: string | null) =>
  guid ? [{ name: nameWorkgroup(scenario, guid), groupGuid: guid, guid }] : [];

/**
 * Converts a call to a log entry. Some fields, such as `voicemailInfo`, are only used by filters.
 */
export function toCallItem(scenario: Scenario, call: Call, reader: Reader) {
  const times = timesOf(call);
  // Only `call.agents` count here. Someone who was merely rung doesn't own the call and needs the
  // full media right to hear it.
  const isOwn = call.agents.some(({ guid }) => guid === reader.user.guid);
  const mayHear = isOwn || reader.rights('full', 'media');
  // When the reader may not hear the call, its media look as if they didn't exist. Filters run on
  // the finished item, so they can't match a hidden text either.
  const recording = mayHear ? call.recording : null;
  const voicemailOrTranscript = mayHear ? toVoicemailOrTranscript(scenario, call, reader) : null;
  return {
    ...toCommon(scenario, call),
    agents: toAgents(scenario, call),
    callOwnerInfo: toOwner(findOwner(call)),
    callInfo: {
      origin: call.origin.toUpperCase(),
      businessNumber: call.businessNumber,
      duration: times.total,
      telephonyId: scenario.telephony.id,
      recordingId: recording && `${reader.origin}${recordingPath}/${call.guid}.wav`,
      recordingDuration: recording?.durationInSec ?? null,
      campaignId: call.campaign?.id ?? null,
      groups: toGroups(scenario, call.workgroupGuid),
      systemDisposition: dispositionOf(call).logName,
      agentDisposition: agentDispositionOf(call),
    },
    voiceMailInfo: voicemailOrTranscript,
    voicemailInfo: voicemailOrTranscript,
    flags: { state: states[call.outcome ?? 'missed'] },
    statistics: {
      greetingsTime: times.greeting,
      handleTime: times.handle,
      holdTime: times.hold,
      previewTime: times.preview,
      talkTime: times.talk,
      waitTime: times.wait,
      transferWaitTime: times.transfer,
      dialTime: times.dial,
    },
  };
}

/**
 * A message has at most one agent, who is also its owner. The length of the text sets `numParts`:
 * 160 characters make 1 part and 161 make 2, while an empty text, as with a bare attachment, is
 * raised from 0 to 1.
 */
export function toMessageItem(scenario: Scenario, message: Message) {
  const { userGuid, origin, businessNumber, text, attachments } = message;
  return {
    ...toCommon(scenario, message),
    agents: userGuid ? [{ guid: userGuid, name: nameOf(scenario, userGuid) }] : [],
    callOwnerInfo: toOwner(userGuid === null ? null : { id: userGuid, isOutside: false }),
    callInfo: { groups: [] },
    messageInfo: {
      origin: origin.toUpperCase(),
      businessNumber,
      numParts: Math.max(1, Math.ceil(text.length / SMS_LENGTH)),
      text,
      attachments: attachments.map(({ name, size }) => ({
        file: name,
        size,
        isNotSupportedFormat: false,
      })),
    },
  };
}

/**
 * Inferred from the converters, so a change to a returned object changes these types and the code
 * that uses them.
 */
export type CallItem = ReturnType<typeof toCallItem>;
export type MessageItem = ReturnType<typeof toMessageItem>;
export type LogItem = CallItem | MessageItem;

/**
 * Relies on `flags` being present on calls alone. Adding a field of that name to messages would
 * make them pass as calls.
 */
export const isCallItem = (item: LogItem): item is CallItem => 'flags' in item;
