import { recordingPath, voicemailPath, type Reader } from '../records/communication-records.ts';
import { timesOf } from '../scenario/call-times.ts';
import { type Call, type CallAgent, type Message, type RungAgent } from '../scenario/journal.ts';
import { type Scenario } from '../scenario/scenario.ts';
import { getFullName } from '../scenario/users.ts';
import { dispositionOf, findOwner } from './rows.ts';

const SMS_LENGTH = 160;
/** The service writes it for voicemails that nobody has removed. */
const NEVER = '0001-01-01T00:00:00Z';
const GENERAL_VOICEMAIL_BOX_ID = '00000000-0000-0000-0000-000000000001';

const dispositions: Record<number, string> = {
  0: 'NONE',
  1: 'CALL_TO_SELF',
  2: 'AGENT_NO_RESPONSE',
  3: 'AGENT_BUSY',
  4: 'AGENT_DND',
  5: 'AGENT_UNREACHABLE',
  6: 'INSUFFICIENT_FUNDS',
  7: 'WRONG_NUMBER',
  8: 'SERVER_FAILURE',
  9: 'TOO_LONG_CONVERSATION',
  11: 'ACCESS_DENIED',
  12: 'CLIENT_NO_RESPONSE',
  13: 'CLIENT_BUSY',
  14: 'AGENT_ABANDONED',
  15: 'AGENT_DECLINED',
  16: 'ABANDONED_QUEUE',
  17: 'CALLBACK_REQUESTED',
  18: 'NORMAL',
  19: 'BLOCKED_BY_DNC',
  20: 'BLOCKED_BY_FDNC',
  21: 'CLIENT_ABANDONED',
  22: 'DROPPED_BY_CONTACT',
  23: 'HANDLED_BY_CALLED_UA',
  24: 'ANSWERING_MACHINE',
  26: 'ANTISPAM_BLOCKED',
};
const states = {
  connected: 'CONNECTED',
  missed: 'MISSED',
  voiceMail: 'VOICE_MAIL',
  dropped: 'DROPPED',
  noAnswer: 'NO_ANSWER',
};
const roles = {
  consultant: 'CONSULTANT',
  merged: 'MERGED',
  transferReceiver: 'TRANSFER_RECEIVER',
};
const results: Record<RungAgent['result'], string> = {
  noResponse: 'AGENT_NO_RESPONSE',
  declined: 'AGENT_DECLINED',
  busy: 'AGENT_BUSY',
};

const nameOf = ({ users }: Scenario, guid: string | null): string => {
  const user = users.get(guid ?? '');
  return user ? getFullName(user) : '';
};

const toOwner = (guid: string | undefined) => ({
  data: guid ?? null,
  resultType: guid ? 'GUID' : 'EMPTY',
});

function toAgents(scenario: Scenario, call: Call) {
  const owner = findOwner(call);
  const toRole = (agent: CallAgent) => {
    if (agent.role) return roles[agent.role];
    return agent === owner ? 'OWNER' : null;
  };
  return [
    ...call.agents.map((agent) => ({
      guid: agent.guid,
      name: nameOf(scenario, agent.guid),
      wasConnected: agent.wasConnected,
      role: toRole(agent),
      phone: null,
      callStatus: agent.wasConnected ? 'CONNECTED' : 'AGENT_NO_RESPONSE',
    })),
    ...call.rung.map(({ guid, result }) => ({
      guid,
      name: nameOf(scenario, guid),
      wasConnected: false,
      role: null,
      phone: null,
      callStatus: results[result],
    })),
    ...call.outsiders.map(({ name, phone }) => ({
      guid: null,
      name,
      wasConnected: true,
      role: 'MERGED',
      phone,
      callStatus: 'CONNECTED',
    })),
  ];
}

function toVoicemail(scenario: Scenario, { guid, voicemail, agents }: Call, { origin }: Reader) {
  if (!voicemail) return null;
  const { removed, text, durationInSec } = voicemail;
  return {
    removed: removed?.at.toISOString() ?? NEVER,
    text,
    recordingId: `${origin}${voicemailPath}/${guid}.wav`,
    duration: durationInSec,
    whoRemoved: nameOf(scenario, removed?.byGuid ?? null),
    whoRemovedId: removed?.byGuid ?? null,
    assignedBoxId: agents[0]?.guid ?? GENERAL_VOICEMAIL_BOX_ID,
  };
}

const toCommon = ({ guid, at, comment, clientNumber }: Call | Message) => ({
  id: guid,
  requestGuid: guid,
  created: at.toISOString(),
  comment,
  updated: at.toISOString(),
  updatedBy: null,
  client: { address: clientNumber },
});

/** A call as the log knows it; the filters read the same fields, and a few that are not shown. */
export function toCallItem(scenario: Scenario, call: Call, reader: Reader) {
  const times = timesOf(call);
  const isOwn = call.agents.some(({ guid }) => guid === reader.user.guid);
  const mayHear = isOwn || reader.rights('full', 'media');
  const recording = mayHear ? call.recording : null;
  const voicemail = mayHear ? toVoicemail(scenario, call, reader) : null;
  const workgroup = scenario.workgroups.find(({ guid }) => guid === call.workgroupGuid);
  return {
    ...toCommon(call),
    agents: toAgents(scenario, call),
    callOwnerInfo: toOwner(findOwner(call)?.guid),
    callInfo: {
      origin: call.origin.toUpperCase(),
      businessNumber: call.businessNumber,
      duration: times.total,
      telephonyId: scenario.telephony.id,
      recordingId: recording && `${reader.origin}${recordingPath}/${call.guid}.wav`,
      recordingDuration: recording?.durationInSec ?? null,
      campaignId: call.campaign?.id ?? null,
      groups: workgroup
        ? [{ name: workgroup.name, groupGuid: workgroup.guid, guid: workgroup.guid }]
        : [],
      systemDisposition: dispositions[dispositionOf(call)],
      agentDisposition: call.campaign?.agentDispositionId ?? null,
    },
    voiceMailInfo: voicemail,
    voicemailInfo: voicemail,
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

export function toMessageItem(scenario: Scenario, message: Message) {
  const { userGuid, origin, businessNumber, text, attachments } = message;
  return {
    ...toCommon(message),
    agents: userGuid ? [{ guid: userGuid, name: nameOf(scenario, userGuid) }] : [],
    callOwnerInfo: toOwner(userGuid ?? undefined),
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

export type LogItem = ReturnType<typeof toCallItem> | ReturnType<typeof toMessageItem>;
