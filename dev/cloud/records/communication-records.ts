/*
 * Builds the history record of a call or message for one particular reader.
 * `toCommunicationRecord` writes the shared fields and then spreads in a call part or a message
 * part, depending on `kind`. An entry that the reader may not read still yields a record with its
 * numbers and agents, but its comment, text, attachments and sounds are left out or blanked. The
 * sounds of a call need a further permission on top of that.
 */
import { findOwner, GENERAL_VOICEMAIL_BOX_ID } from '../scenario/call-owner.ts';
import { timesOf } from '../scenario/call-times.ts';
import {
  type Call,
  type CallAgent,
  type CampaignPart,
  type Communication,
  type Message,
} from '../scenario/journal.ts';
import { mayRead, type Rights } from '../scenario/rights.ts';
import { type Scenario } from '../scenario/scenario.ts';
import { getFullName, type User } from '../scenario/users.ts';

/**
 * Who is asking for calls or messages, and what they may see. Links in the response start with
 * `origin`.
 */
export type Reader = { user: User; rights: Rights; origin: string };

export const recordingPath = '/v4/media/recordings';
export const voicemailPath = '/v4/media/voicemails';
export const attachmentPath = '/v4/media/attachments';

/**
 * Drops fractions of a second and pads each part to two digits, so 3725.9 becomes "01:02:05".
 * Hours do not wrap at 24: 360000 seconds give "100:00:00".
 */
const toClock = (seconds: number): string =>
  [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, Math.floor(seconds) % 60]
    .map((part) => String(part).padStart(2, '0'))
    .join(':');

/**
 * Returns undefined if no user has this guid, which the callers rely on.
 */
const toAgent = ({ users }: Scenario, guid: string) => {
  const user = users.get(guid);
  return (
    user && {
      id: guid,
      name: getFullName(user),
      email: user.email,
      extension: user.extension,
      forwardingNumber: user.phones[0],
      role: user.roleId,
      agentRole: 'callOwner',
      type: 'user',
    }
  );
};

/**
 * Agents whose user is not found are dropped, so the list can be shorter than the call's own.
 */
const toAgents = (scenario: Scenario, agents: CallAgent[]) =>
  agents.flatMap(({ guid }) => toAgent(scenario, guid) ?? []);

/**
 * The voicemail box and outside numbers are not looked up as users, so they are handled before
 * `toAgent`. For an outside owner, `id` holds the phone number.
 */
const toOwner = (scenario: Scenario, call: Call) => {
  const owner = findOwner(call);
  if (owner?.id === GENERAL_VOICEMAIL_BOX_ID)
    return { id: owner.id, name: 'General voicemail box' };
  return owner?.isOutside
    ? { phone: owner.id, type: 'externalNumber' }
    : toAgent(scenario, owner?.id ?? '');
};

const origins: Record<Call['origin'], string> = {
  incoming: 'inbound',
  outgoing: 'outbound',
  callback: 'callback',
  internal: 'internal',
  outcamp: 'outcamp',
};

/**
 * A finished call has no live status, and JSON then omits the field. A transfer still counts as
 * 'Ongoing', and any state not named here gives 'Ringing'.
 */
const liveStatusOf = ({ state }: Call): string | undefined => {
  if (state === 'completed' || state === 'voiceMail') return undefined;
  if (state === 'hold') return 'Hold';
  return state === 'connected' || state === 'transfer' ? 'Ongoing' : 'Ringing';
};

const toVoicemail = (scenario: Scenario, { guid, voicemail }: Call, { origin }: Reader) => {
  if (!voicemail) return undefined;
  const { removed, text, durationInSec } = voicemail;
  // The remover may be missing from the users. The record then still has the guid and the time of
  // removal, with an empty name.
  const remover = removed && scenario.users.get(removed.byGuid);
  return {
    recording: { link: `${origin}${voicemailPath}/${guid}.wav` },
    duration: toClock(durationInSec),
    text,
    ...(removed && {
      removedByUserGuid: removed.byGuid,
      whoRemovedName: remover ? getFullName(remover) : '',
      whenRemoved: removed.at.toISOString(),
    }),
  };
};

const toCampaign = ({ id, agentDispositionId, systemDispositionId }: CampaignPart) => ({
  campaignId: id,
  agentDisposition: { agentDispositionId },
  systemDisposition: { systemDispositionId },
});

/**
 * Applies no access check of its own, so callers must decide first whether the reader may have the
 * result. A recording without text gets a link but no `textModel`.
 */
function toSounds(scenario: Scenario, call: Call, reader: Reader) {
  const { guid, recording } = call;
  const text = recording?.text;
  return {
    voicemail: toVoicemail(scenario, call, reader),
    textModel: text ? { text, availability: 'available' } : undefined,
    recording: recording && {
      link: `${reader.origin}${recordingPath}/${guid}.wav`,
      duration: toClock(recording.durationInSec),
    },
  };
}

function toCallPart(scenario: Scenario, call: Call, reader: Reader) {
  const { answeredAt, endedAt, campaign } = call;
  const hasAccess = mayRead(reader.rights, reader.user, call);
  // Reading a call is not enough to hear it: the reader also needs the full media right or must be
  // one of the call's agents.
  const mayHear =
    reader.rights('full', 'media') || call.agents.some(({ guid }) => guid === reader.user.guid);
  // The outcome decides `state` once there is one. Until then, an answered call is 'connected' and
  // any other is 'missed', whatever its origin. `duration` needs both an answer and an end, so a
  // live call has none.
  return {
    type: call.voicemail ? 'voiceMail' : 'call',
    origin: origins[call.origin],
    state: call.outcome ?? (answeredAt ? 'connected' : 'missed'),
    respondedAt: answeredAt?.toISOString(),
    agent: toOwner(scenario, call),
    users: toAgents(scenario, call.agents),
    duration: answeredAt && endedAt ? toClock(timesOf(call).total) : undefined,
    realtimeCallStatus: liveStatusOf(call),
    campaign: campaign ? toCampaign(campaign) : undefined,
    ...(hasAccess && mayHear ? toSounds(scenario, call, reader) : {}),
  };
}

/**
 * Images are recognised by the end of the name alone, ignoring case: "a.JPG" counts, "a.jpg.pdf"
 * does not. Encoding keeps a name with "/" or "?" within one path segment.
 */
export const toAttachments = ({ guid, attachments }: Message, origin: string) =>
  attachments.map(({ name, size, isExpired = false }) => ({
    isImage: /\.(jpe?g|png|gif|bmp)$/i.test(name),
    fileName: name,
    link: `${origin}${attachmentPath}/${guid}/${encodeURIComponent(name)}`,
    fileSize: size,
    isStorageExpired: isExpired,
  }));

function toMessagePart(scenario: Scenario, message: Message, reader: Reader) {
  // Without access, `textModel` keeps its shape but has an empty text and says 'notAvailable'.
  const hasAccess = mayRead(reader.rights, reader.user, message);
  return {
    type: 'message',
    origin: message.origin,
    state: 'connected',
    agent: message.userGuid ? toAgent(scenario, message.userGuid) : undefined,
    users: [],
    textModel: {
      text: hasAccess ? message.text : '',
      availability: hasAccess ? 'available' : 'notAvailable',
    },
    attachments: hasAccess ? toAttachments(message, reader.origin) : [],
  };
}

/** Converts a call or message to the format that REST responses use for the history. */
export function toCommunicationRecord(scenario: Scenario, entry: Communication, reader: Reader) {
  const { businessNumber, clientNumber, comment } = entry;
  // Deleted numbers are left out of the count only. The label is looked up among all numbers, so
  // an entry on a deleted number can still show one.
  const numbers = [...scenario.numbers.values()].filter(({ deletedAt }) => !deletedAt);
  const hasAccess = mayRead(reader.rights, reader.user, entry);
  return {
    requestGuid: entry.guid,
    created: entry.at.toISOString(),
    read: entry.isRead,
    favorite: false,
    tags: [],
    wfstate: { state: 'open' },
    client: { address: clientNumber, callerKind: 'default', type: 'phoneNumber' },
    businessNumber: { number: businessNumber, label: scenario.numbers.get(businessNumber)?.label },
    businessNumbersCount: numbers.length,
    ...(comment && hasAccess && { comment }),
    availability: hasAccess ? 'available' : 'notAvailable',
    ...(entry.kind === 'call'
      ? toCallPart(scenario, entry, reader)
      : toMessagePart(scenario, entry, reader)),
  };
}
