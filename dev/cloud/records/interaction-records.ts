import { type Contact } from '../scenario/contacts.ts';
import {
  type Call,
  type Communication,
  type CommunicationEvent,
  type Message,
} from '../scenario/journal.ts';
import { readerScopesOf } from '../scenario/rights.ts';
import { type Scenario } from '../scenario/scenario.ts';

const CONNECTED = 1;
const NO_RESPONSE = 2;

/** Returns how a call ended or, for a live call, how it would end if the client hung up now. */
const requestStateOf = ({ outcome, answeredAt, origin }: Call): string => {
  if (outcome) return outcome;
  if (answeredAt) return 'connected';
  return origin === 'incoming' ? 'missed' : 'noAnswer';
};

export const isUnanswered = (entry: Communication): boolean =>
  entry.kind === 'message'
    ? entry.origin === 'inbound'
    : entry.origin === 'incoming' && (entry.outcome === 'missed' || entry.outcome === 'voiceMail');

const toCallPart = ({ users, telephony }: Scenario, call: Call) => ({
  requestType: 'call',
  requestState: requestStateOf(call),
  // During a transfer, the client is on hold until the next agent answers.
  dynamicRequestState: call.state === 'transfer' ? 'hold' : call.state,
  callOrigin: call.origin,
  messageOrigin: 'undefined',
  // An internal call has the called colleague's extension instead of a client's number.
  clientAddress:
    call.origin === 'internal'
      ? (users.get(call.agents[1]?.guid ?? '')?.extension ?? '')
      : call.clientNumber,
  users: [
    ...call.agents.map(({ guid, wasConnected, hasLeft }) => ({
      guid,
      name: '',
      phone: '',
      callState: wasConnected ? CONNECTED : NO_RESPONSE,
      wasDisconnected: hasLeft,
    })),
    ...call.outsiders.map(({ name, phone }) => ({
      guid: '',
      name,
      phone,
      callState: CONNECTED,
      wasDisconnected: call.state === 'completed',
    })),
  ],
  internalCallUsers: call.origin === 'internal' ? call.agents.map(({ guid }) => ({ guid })) : [],
  telNodeId: telephony.nodeId,
  ...(call.campaign && {
    campaignId: call.campaign.id,
    agentDispositionId: call.campaign.agentDispositionId,
    systemDispositionId: call.campaign.systemDispositionId,
  }),
});

const toMessagePart = ({ origin, clientNumber, userGuid, text, attachments }: Message) => ({
  requestType: 'message',
  requestState: 'message',
  dynamicRequestState: 'completed',
  callOrigin: 'undefined',
  messageOrigin: origin,
  clientAddress: clientNumber,
  users: userGuid
    ? [{ guid: userGuid, name: '', phone: '', callState: 0, wasDisconnected: false }]
    : [],
  internalCallUsers: [],
  text,
  attachmentFileNames: attachments.map(({ name }) => name),
});

/** Converts a call or message to the format used in lists and events. */
export function toRequestRecord(
  scenario: Scenario,
  entry: Communication,
  event: CommunicationEvent,
) {
  return {
    requestGuid: entry.guid,
    evt: event,
    timestamp: entry.at.toISOString(),
    businessNumber: entry.businessNumber,
    isWidget: false,
    widgetAddress: '',
    scopes: readerScopesOf(entry),
    read: entry.isRead,
    unanswered: isUnanswered(entry),
    ...(entry.kind === 'call' ? toCallPart(scenario, entry) : toMessagePart(entry)),
  };
}

/** Returns the latest event of a call or message, derived from its state. */
export const lastEventOf = (entry: Communication): CommunicationEvent => {
  if (entry.kind === 'message') return 'smsMms';
  if (entry.state === 'connected' || entry.state === 'hold' || entry.state === 'transfer') {
    return entry.state;
  }
  return entry.state === 'completed' || entry.state === 'voiceMail' ? 'completed' : 'dialing';
};

const toResolvedContacts = (number: string, contact: Contact) => ({
  number,
  contacts: [
    {
      contactId: contact.id,
      system: 'Self',
      fullName: `${contact.firstName} ${contact.lastName}`.trim(),
      systemConnectedDate: contact.createdAt.toISOString(),
    },
    ...contact.externalContacts.map(({ system, fullName, link, connectedAt }) => ({
      system,
      fullName,
      properties: { link },
      systemConnectedDate: connectedAt.toISOString(),
    })),
  ],
});

/**
 * Converts a call or message to the format used in realtime events and in the list of live calls.
 */
export function toInteractionData(
  scenario: Scenario,
  entry: Communication,
  event: CommunicationEvent,
) {
  const contact = scenario.contacts.findByPhone(entry.clientNumber);
  const call = entry.kind === 'call' ? entry : null;
  return {
    requestGuid: entry.guid,
    interaction: toRequestRecord(scenario, entry, event),
    ...(contact && { crmResolvedContacts: toResolvedContacts(entry.clientNumber, contact) }),
    clientWaitingStartTime: call?.waitingSince?.toISOString() ?? null,
    supervisorInfos: (call?.supervisors ?? []).map(({ guid, mode }) => ({ guid, role: mode })),
    applicationContainers: call?.application ? [{ name: call.application }] : [],
  };
}

/** Returns a contact's latest call or message. Must be fast, because it runs for each contact. */
export function lastRequestOf({ journal }: Scenario, contact: Contact): Communication | undefined {
  let latest: Communication | undefined;
  for (const { phone } of contact.channels) {
    const entry = phone ? journal.withClient(phone).at(-1) : undefined;
    if (entry && (!latest || latest.at < entry.at)) latest = entry;
  }
  return latest;
}
