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
 * A call may become idle without having been connected. A consultation is a call of its own that
 * goes over the session, and the sound, of its main call.
 */
export type WebphoneCall = {
  /** The session's id; a consultation's is its main call's followed by ".consultative". */
  callid: string;
  /** What this client dialled; a supervision is dialled again with it. */
  link: string | null;
  /** The platform's guid of the call. */
  guid: string | null;
  direction: WebphoneCallDirection;
  origin: string | null;
  type: CallerType | null;
  detailsType: CallDetailsType | null;
  supervision: CallSupervision;
  campaign: CallCampaign | null;
  /** The call answers itself after that many seconds. */
  autoAnswerSecs: number | null;
  /** Node of a supervised call. */
  telNodeId: string | null;
  startDate: Date;
  /** When it began to ring here. */
  ringDate: Date;
  connectedDate: Date | null;
  /** A supervision is about to be dialled again, in another mode. */
  retrying: boolean;
  retryingAttempts: number;
  idleDate: Date | null;
  idleReason: CallIdleReason | null;
  audioContext: AudioContext;
  /** What the others hear; null until the call is answered or placed. */
  mediaStream: MediaStream | null;
  /** The microphone's level. */
  gainController: GainNode;
  /** Whom the call began with; nobody for a supervision. */
  startedParty: CallParty | null;
  /** Who is on the call now, besides the user. */
  parties: readonly CallParty[];
  target: CallTarget;
  isConsultativeCallEnabled: boolean;
  /** The main call of a consultation. */
  parentReferenceId: string | null;
  /** The consultation of a main call. */
  consultativeReferenceId: string | null;
  isCallControlEnabled: boolean;
  isHold: boolean;
  isMuted: boolean;
  /** False while a hold is under way. */
  canSwitch: boolean;
  /** Plays the others. */
  audioElement: HTMLAudioElement;
  dtmf: RTCDTMFSender | null;
};

export type SessionCall = WebphoneCall & { session: SipSession };

/** Where the call arrived, or comes from: a business number or line, and the name of a widget. */
export type CallTarget = { displayName?: string; number: string };

export type CallParty = {
  number: string;
  displayName?: string;
  user?: User;
  interactions: readonly Interaction[];
  /** Newest first, as `integrations`. */
  crmContacts: readonly CallPartyCrmRecord[];
  integrations: readonly CallPartyIntegration[];
  /** Set for a supervisor. */
  role?: SessionSupervisionMode;
  /** The platform vouches for the number. */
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
  /** What the agent chose. */
  dispositionId: string | null;
  wrapUpRequired: boolean;
  /** The agent wants the number never to be called again. */
  doNotCall: boolean;
  /** Ends the wrap-up by itself. */
  confirmTimeout: number | null;
};

export type SupervisorRole = Extract<SessionSupervisionMode, 'Whisper' | 'BargeIn'>;
export type CallSupervision = {
  /** Set when this call supervises another. */
  command: SessionSupervisionMode | null;
  parties: Partial<Record<SupervisorRole, { role: SupervisorRole; user: User }[]>>;
  /** Who took the call over. */
  interceptorParty: User | null;
};

export const IdleReason = {
  Unknown: 'unknown',
  Canceled: 'canceled',
  Terminated: 'terminated',
  Rejected: 'rejected',
  /** The user left to join the others. */
  Transfer: 'transfer',
  SupervisorSwitch: 'supervisor-switch',
} as const;
export type IdleReason = (typeof IdleReason)[keyof typeof IdleReason];
export type CallIdleReason = { name: IdleReason; origin: SipOriginator };
