import type { CampaignMode } from '@data/campaigns/campaign.model';
import type { SessionSupervisionMode } from '@core/realtime/interaction-event.model';
import type { Interaction } from '@data/interactions/interaction.model';
import type { User } from '@data/users/user.model';
import type { SipOriginator, SipSession } from '../sip/sip.model';
import type { CallDetailsType, CallerType, WebphoneCallDirection } from './call-message.model';

/**
 * One call of the softphone:
 *
 *   rings or dials ──► connected ⇄ held ──► idle ──► removed
 *
 * An idle call has ended, possibly without having been connected. A consultation is a separate call
 * that shares the session and the audio of its main call.
 */
export type WebphoneCall = {
  /** The id of the SIP session. A consultation adds ".consultative" to the id of its main call. */
  callid: string;
  /** The SIP address that was dialled. A supervision call is redialled to change its mode. */
  link: string | null;
  /** The platform's guid of the call. */
  guid: string | null;
  direction: WebphoneCallDirection;
  origin: string | null;
  type: CallerType | null;
  detailsType: CallDetailsType | null;
  supervision: CallSupervision;
  campaign: CallCampaign | null;
  /** Seconds after which the call is answered automatically. */
  autoAnswerSecs: number | null;
  /** The telephony node of the call being supervised. */
  telNodeId: string | null;
  startDate: Date;
  /** When this softphone started to ring or dial. */
  ringDate: Date;
  /** When the call last became the active one. Null if it never was. */
  lastActiveDate: Date | null;
  /** Whether a campaign preview has already rung, because it should ring only once. */
  hasRung: boolean;
  connectedDate: Date | null;
  /** True while a supervision call is being redialled in another mode. */
  retrying: boolean;
  retryingAttempts: number;
  idleDate: Date | null;
  idleReason: CallIdleReason | null;
  audioContext: AudioContext;
  /** The outgoing audio. Null while an incoming call is ringing, and after a call has ended. */
  mediaStream: MediaStream | null;
  /** Controls the microphone volume. */
  gainController: GainNode;
  /**
   * The other party when the call started. Null for a supervision call, unless the platform has
   * reported the client.
   */
  startedParty: CallParty | null;
  /** The other parties who are currently on the call. */
  parties: readonly CallParty[];
  /** The client who has replaced `startedParty`, for example after a transfer. */
  successor: CallParty | null;
  target: CallTarget;
  isConsultativeCallEnabled: boolean;
  /** The id of the main call, if this is a consultation. */
  parentReferenceId: string | null;
  /** The id of this call's consultation. */
  consultativeReferenceId: string | null;
  isCallControlEnabled: boolean;
  isHold: boolean;
  isMuted: boolean;
  isTransferring: boolean;
  /** False while the platform is holding or resuming the call. */
  canSwitch: boolean;
  /** Plays the incoming audio. */
  audioElement: HTMLAudioElement;
  dtmf: RTCDTMFSender | null;
};

export type SessionCall = WebphoneCall & { session: SipSession };

/**
 * The business number or line used for the call. `displayName` is the name of the website widget
 * that the client called from.
 */
export type CallTarget = { displayName?: string; number: string };

export type CallParty = {
  number: string;
  displayName?: string;
  user?: User;
  interactions: readonly Interaction[];
  /** `crmContacts` and `integrations` both start with the newest record. */
  crmContacts: readonly CallPartyCrmRecord[];
  integrations: readonly CallPartyIntegration[];
  /** Set if the party is a supervisor. */
  role?: SessionSupervisionMode;
  /** Whether the platform has verified the caller's number. */
  validated: boolean;
};

export type CallPartyCrmRecord = {
  system: string;
  displayName: string;
  link?: string;
  date?: string;
};
export type CallPartyIntegration = { name: string; link?: string };

export type CallCampaignStatus = 'preview' | 'accepted' | 'wrapup';

export type CallCampaign = {
  id: string;
  name: string;
  mode: CampaignMode | undefined;
  sessionId: string;
  status: CallCampaignStatus;
  /** The outcome that the agent chose. */
  dispositionId: string | null;
  wrapUpRequired: boolean;
  /** Whether the agent wants the number on the do-not-call list. */
  doNotCall: boolean;
  /** The timer that ends the wrap-up automatically. */
  confirmTimeout: number | null;
};

export type SupervisorRole = Extract<SessionSupervisionMode, 'Whisper' | 'BargeIn'>;
export type CallSupervision = {
  /** The supervision mode, if this call supervises another call. */
  command: SessionSupervisionMode | null;
  parties: Partial<Record<SupervisorRole, { role: SupervisorRole; user: User }[]>>;
  /** The supervisor who took over the call. */
  interceptorParty: User | null;
};

export const IdleReason = {
  Unknown: 'unknown',
  Canceled: 'canceled',
  Terminated: 'terminated',
  Rejected: 'rejected',
  /** The user left to complete a transfer. */
  Transfer: 'transfer',
  SupervisorSwitch: 'supervisor-switch',
} as const;
export type IdleReason = (typeof IdleReason)[keyof typeof IdleReason];
export type CallIdleReason = { name: IdleReason; origin: SipOriginator };
