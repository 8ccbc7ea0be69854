import { randomUUID } from 'node:crypto';
import { type SupervisionMode } from '../telephony/telephony.model.ts';

export type Communication = Call | Message;

export type CallOrigin = 'incoming' | 'outgoing' | 'internal' | 'callback' | 'outcamp';
export type CallState =
  'initial' | 'queued' | 'dialing' | 'connected' | 'hold' | 'transfer' | 'voiceMail' | 'completed';
export type CallOutcome = 'connected' | 'missed' | 'voiceMail' | 'dropped' | 'noAnswer';

export type Call = {
  kind: 'call';
  guid: string;
  origin: CallOrigin;
  state: CallState;
  /** Null until the call has ended. */
  outcome: CallOutcome | null;
  at: Date;
  answeredAt: Date | null;
  endedAt: Date | null;
  /** When the client entered the queue. Null if the client isn't waiting. */
  waitingSince: Date | null;
  /** Empty for internal calls. */
  clientNumber: string;
  businessNumber: string;
  /** The call's owner comes first. In an internal call, that is the caller. */
  agents: CallAgent[];
  /** People outside the company, except the client, who took part in the call. */
  outsiders: Outsider[];
  /** The name of the call flow that answered the client. Null if there was none. */
  application: string | null;
  supervisors: CallSupervisor[];
  /** The workgroup whose members were called. Null for direct calls. */
  workgroupGuid: string | null;
  /** The other agents who could have taken the call, and why they didn't. */
  rung: RungAgent[];
  times: CallTimes;
  /** The current hold or transfer, during which the client hears music. */
  pause: { kind: 'hold' | 'transfer'; since: Date } | null;
  campaign: CampaignPart | null;
  recording: Sound | null;
  voicemail: Voicemail | null;
  isRead: boolean;
  comment: string | null;
  commented?: CommentChange;
};

/** Who last changed the comment, and when. Absent for comments in the sample data. */
export type CommentChange = { byGuid: string; at: Date };
export type Outsider = {
  name: string;
  phone: string;
  /** "owner" means that the call was forwarded to this person because no employee answered it. */
  role: 'owner' | 'merged' | 'transferReceiver';
};
export type CallSupervisor = { guid: string; mode: SupervisionMode };
export type CallAgent = {
  guid: string;
  wasConnected: boolean;
  hasLeft: boolean;
  /** When the agent joined the call. The default is the call's `answeredAt`. */
  joinedAt?: Date;
  /** When the agent left the call. The default is the call's `endedAt`. */
  leftAt?: Date;
  /** How long the agent was away from the call after transferring it, if the call came back. */
  awayMs: number;
  /**
   * "owner" means that the agent called the client, or that the client's call rang at the agent's
   * phone.
   */
  role: 'owner' | 'consultant' | 'merged' | 'transferReceiver' | 'voicemailReceiver';
};
export type RungAgent = {
  guid: string;
  result: 'noResponse' | 'declined' | 'busy' | 'doNotDisturb' | 'abandoned' | 'notDialed';
};
/**
 * How many seconds each part of the call took. Talk and waiting times follow from the timestamps.
 */
export type CallTimes = {
  greeting: number;
  preview: number;
  hold: number;
  transfer: number;
  wrapUp: number;
};
export type CampaignPart = {
  id: string;
  agentDispositionId: string | null;
  systemDispositionId: string | null;
};
/** A file in `media/sounds`, which is repeated until the duration is reached. */
export type Sound = {
  file: string;
  durationInSec: number;
  /** The transcript, if the service has created one. */
  text?: string;
};
export type Voicemail = Sound & { text: string; removed: { byGuid: string; at: Date } | null };

export type Message = {
  kind: 'message';
  guid: string;
  origin: 'inbound' | 'outbound';
  at: Date;
  clientNumber: string;
  businessNumber: string;
  /** The sender. Null for a message from a client. */
  userGuid: string | null;
  text: string;
  attachments: Attachment[];
  isRead: boolean;
  comment: string | null;
  commented?: CommentChange;
};

/** The content is the path of a file in `media`, or the uploaded data itself. */
export type Attachment = {
  name: string;
  content: string | Buffer;
  size: number;
  /** Whether the service has already deleted the file. */
  isExpired?: boolean;
};

export type CommunicationEvent =
  | 'initial'
  | 'dialing'
  | 'connected'
  | 'hold'
  | 'unhold'
  | 'transfer'
  | 'completed'
  | 'smsMms'
  | 'crmResolved'
  | 'supervisorsChanged'
  | 'voicemailTranscribed'
  | 'clientRead';

export const createInboundMessage = (
  from: string,
  to: string,
  text: string,
  attachments: Attachment[] = [],
): Message => ({
  kind: 'message',
  guid: randomUUID(),
  origin: 'inbound',
  at: new Date(),
  clientNumber: from,
  businessNumber: to,
  userGuid: null,
  text,
  attachments,
  isRead: false,
  comment: null,
});

/** Returns the guids of the call's agents, or of the user who sent the message. */
export const participantsOf = (entry: Communication): string[] =>
  entry.kind === 'call'
    ? entry.agents.map(({ guid }) => guid)
    : entry.userGuid
      ? [entry.userGuid]
      : [];

export const digitsOf = (number: string): string => number.replace(/\D/g, '');

const colleaguesKey = (guids: string[]): string => guids.toSorted().join('+');

const threadKey = (entry: Communication): string =>
  entry.kind === 'call' && entry.origin === 'internal'
    ? colleaguesKey(entry.agents.slice(0, 2).map(({ guid }) => guid))
    : digitsOf(entry.clientNumber);

/** Stores all calls and messages, with indexes for conversations and for live calls. */
export class Journal {
  private readonly entries = new Map<string, Communication>();
  private readonly threads = new Map<string, Communication[]>();
  private readonly live = new Map<string, Call>();

  /**
   * Stores a new or changed entry. Don't replace a live call with a copy, because the telephony
   * keeps changing the original and stores it again at the end.
   */
  put(entry: Communication): void {
    const replacedEntry = this.entries.get(entry.guid);
    this.entries.set(entry.guid, entry);
    const isLiveCall = entry.kind === 'call' && entry.state !== 'completed';
    if (isLiveCall) this.live.set(entry.guid, entry);
    else this.live.delete(entry.guid);
    const key = threadKey(entry);
    const thread = this.threads.get(key) ?? [];
    if (replacedEntry) thread.splice(thread.lastIndexOf(replacedEntry), 1);
    // Searches from the end, because the new entry is nearly always the newest.
    const earlierEntryIndex = thread.findLastIndex(({ at }) => at <= entry.at);
    thread.splice(earlierEntryIndex + 1, 0, entry);
    this.threads.set(key, thread);
  }

  get(guid: string): Communication | undefined {
    return this.entries.get(guid);
  }

  all(): Communication[] {
    return [...this.entries.values()];
  }

  liveCalls(): Call[] {
    return [...this.live.values()];
  }

  /** Returns all calls and messages with the client's number, oldest first. */
  withClient(number: string): readonly Communication[] {
    return this.threads.get(digitsOf(number)) ?? [];
  }

  /** Returns all calls between two colleagues, oldest first. */
  betweenColleagues(guid: string, otherGuid: string): readonly Communication[] {
    return this.threads.get(colleaguesKey([guid, otherGuid])) ?? [];
  }
}
