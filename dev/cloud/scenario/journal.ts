import { randomUUID } from 'node:crypto';
import { type SupervisionMode } from '../telephony/telephony.model.ts';

/** A call, with its voicemail if there is one, or a message. */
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
  /** Null until it is known how the call ends. */
  outcome: CallOutcome | null;
  at: Date;
  answeredAt: Date | null;
  endedAt: Date | null;
  /** Since when the client waits in a queue; null when not waiting. */
  waitingSince: Date | null;
  /** Empty for internal calls. */
  clientNumber: string;
  businessNumber: string;
  /** The owner first; in an internal call the caller, then the called. */
  agents: CallAgent[];
  /** People outside whom an agent has added to the call. */
  outsiders: Outsider[];
  /** The call flow that the client came through; null for calls without one. */
  application: string | null;
  supervisors: CallSupervisor[];
  /** The workgroup whose members were rung; null for direct calls. */
  workgroupGuid: string | null;
  /** Colleagues whose telephones rang too, and what they did. */
  rung: RungAgent[];
  times: CallTimes;
  /** While the client hears music. */
  pause: { kind: 'hold' | 'transfer'; since: Date } | null;
  campaign: CampaignPart | null;
  recording: Sound | null;
  voicemail: Voicemail | null;
  isRead: boolean;
  comment: string | null;
  commented?: CommentChange;
};

/** Who wrote the comment as it is now; absent for those from before the cloud's start. */
export type CommentChange = { byGuid: string; at: Date };
export type Outsider = {
  name: string;
  phone: string;
  /** An owner took the call because nobody in the company did. */
  role: 'owner' | 'merged' | 'transferReceiver';
};
export type CallSupervisor = { guid: string; mode: SupervisionMode };
export type CallAgent = {
  guid: string;
  wasConnected: boolean;
  hasLeft: boolean;
  /** Absent for agents who were on the call from its first moment. */
  joinedAt?: Date;
  /** Absent for agents who stayed to the end of the call. */
  leftAt?: Date;
  /** How long the agent had left the call before a colleague gave it back. */
  awayMs: number;
  /** Agents who are rung first, or together with the owner, are owners too. */
  role: 'owner' | 'consultant' | 'merged' | 'transferReceiver' | 'voicemailReceiver';
};
export type RungAgent = {
  guid: string;
  result: 'noResponse' | 'declined' | 'busy' | 'doNotDisturb' | 'abandoned' | 'notDialed';
};
/** Seconds of a call's parts that its other fields don't tell. */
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
/** A file of `media/sounds`, repeated until the duration is full. */
export type Sound = {
  file: string;
  durationInSec: number;
  /** What is said, where the service has written it down. */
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
  /** Who wrote it; null for a client's message. */
  userGuid: string | null;
  text: string;
  attachments: Attachment[];
  isRead: boolean;
  comment: string | null;
  commented?: CommentChange;
};

/** The content is a file of `media`, or what a client of this cloud sent. */
export type Attachment = {
  name: string;
  content: string | Buffer;
  size: number;
  /** The service no longer keeps it. */
  isExpired?: boolean;
};

/** The kind of a realtime event about a communication. */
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

/** The users who took part. */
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

/** Keeps all communications, with indexes for threads and live calls. */
export class Journal {
  private readonly entries = new Map<string, Communication>();
  private readonly threads = new Map<string, Communication[]>();
  private readonly live = new Map<string, Call>();

  put(entry: Communication): void {
    const previous = this.entries.get(entry.guid);
    this.entries.set(entry.guid, entry);
    if (entry.kind === 'call' && entry.state !== 'completed') this.live.set(entry.guid, entry);
    else this.live.delete(entry.guid);
    const key = threadKey(entry);
    const thread = this.threads.get(key) ?? [];
    if (previous) thread.splice(thread.lastIndexOf(previous), 1);
    // Nearly always the newest, so the search from the end takes one step.
    const before = thread.findLastIndex(({ at }) => at <= entry.at);
    thread.splice(before + 1, 0, entry);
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

  /** Oldest first. */
  withClient(number: string): readonly Communication[] {
    return this.threads.get(digitsOf(number)) ?? [];
  }

  /** Oldest first. */
  betweenColleagues(guid: string, otherGuid: string): readonly Communication[] {
    return this.threads.get(colleaguesKey([guid, otherGuid])) ?? [];
  }
}
