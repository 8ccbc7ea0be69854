/*
 * Builds the in-memory record of a call when it starts, either from a SIP session and the
 * platform's call data or, for a consultation, from its main call. Both builders spread the same
 * ringing defaults and then fill in what differs, so a new record is neither answered, held nor
 * ended. Small mappers turn the platform's campaign mode numbers and the SIP library's end causes
 * into the application's own values. The functions keep no state, but a consultation's record
 * points to the same live audio objects as its parent.
 */
import type { CampaignMode } from '@data/campaigns/campaign.model';
import type { SessionSupervisionMode } from '@core/realtime/interaction-event.model';
import type { SipSession } from '../sip/sip.model';
import { type CallData, CallDataCampaignMode, getSessionDirection } from './call-message.model';
import {
  type CallCampaign,
  type CallParty,
  type CallSupervision,
  IdleReason,
  type SessionCall,
  type WebphoneCall,
} from './webphone-call.model';

/** The outgoing audio of a call. An incoming call has no stream until the user answers. */
export type CallAudio = {
  audioContext: AudioContext;
  gainController: GainNode;
  mediaStream?: MediaStream;
};

export type SessionCallDetails = {
  session: SipSession;
  cdata: CallData | null;
  link?: string;
  audio?: CallAudio;
  guid?: string | null;
  supervisionMode?: SessionSupervisionMode | null;
  telNodeId?: string | null;
};

/**
 * Of this reference, `createConsultativeCall` reads only `cdata`, for the start date. The tie to
 * the main call comes from its `parent` argument.
 */
export type ConsultativeCallDetails = {
  parentReference: {
    callid: string;
    cdata: CallData;
    stateInfo?: { number: string };
  };
};

/**
 * `satisfies` checks these values against `WebphoneCall` without claiming that the set is
 * complete, so a required field missing here is still reported where a builder returns its object.
 */
const ringingCallFields = {
  hasRung: false,
  connectedDate: null,
  retrying: false,
  retryingAttempts: 0,
  idleDate: null,
  idleReason: null,
  consultativeReferenceId: null,
  isHold: false,
  isTransferring: false,
  lastActiveDate: null,
  successor: null,
  canSwitch: true,
} satisfies Partial<WebphoneCall>;

/**
 * A missing or empty `starttime` counts as a start right now.
 */
const toStartDate = (cdata: CallData | null) =>
  cdata?.starttime ? new Date(cdata.starttime) : new Date();

export function createSessionCall(
  { session, cdata, link, audio, guid, supervisionMode, telNodeId }: SessionCallDetails,
  startedParty: CallParty | null,
  audioElement: HTMLAudioElement,
): WebphoneCall {
  // `audio` is optional in the details, but the record needs its context and gain node, so a
  // session without it fails here. A missing `mediaStream` is accepted and stored as null.
  if (!audio) throw new Error('[CreateSessionCall]: Audio is not found');
  const details = cdata?.details;
  return {
    ...ringingCallFields,
    callid: session.id,
    link: link ?? null,
    guid: guid ?? cdata?.callid ?? null,
    direction: getSessionDirection(cdata, session.direction),
    origin: cdata?.origin ?? null,
    type: details?.caller?.type ?? null,
    detailsType: details?.type ?? null,
    supervision: createCallSupervision(supervisionMode),
    campaign: mapCallCampaign(cdata),
    autoAnswerSecs: details?.aa ?? null,
    telNodeId: telNodeId ?? null,
    startDate: toStartDate(cdata),
    ringDate: new Date(),
    audioContext: audio.audioContext,
    mediaStream: audio.mediaStream ?? null,
    gainController: audio.gainController,
    startedParty,
    parties: startedParty ? [startedParty] : [],
    target: {
      displayName: details?.widget_name,
      number: session.localIdentity.displayName || session.localIdentity.user,
    },
    isConsultativeCallEnabled: false,
    parentReferenceId: null,
    isCallControlEnabled: false,
    isMuted: false,
    audioElement,
    dtmf: null,
  };
}

/**
 * A consultation shares the audio and mute state of its main call, because both use the same
 * session.
 */
export function createConsultativeCall(
  { parentReference: { cdata } }: ConsultativeCallDetails,
  parent: SessionCall,
  startedParty: CallParty | null,
): WebphoneCall {
  // The suffix keeps the id distinct from the main call's: parent `a1` gives `a1.consultative`.
  // The audio objects are shared by reference, but `isMuted` is a plain value copied now, so a
  // later change to the parent doesn't show up here by itself.
  return {
    ...ringingCallFields,
    callid: `${parent.callid}.consultative`,
    link: parent.link,
    guid: parent.guid,
    direction: 'Outgoing',
    origin: parent.origin,
    type: 'other',
    detailsType: 'consult',
    supervision: createCallSupervision(parent.supervision.command),
    campaign: null,
    autoAnswerSecs: null,
    telNodeId: null,
    startDate: toStartDate(cdata),
    ringDate: new Date(),
    audioContext: parent.audioContext,
    mediaStream: parent.mediaStream,
    gainController: parent.gainController,
    startedParty,
    parties: startedParty ? [startedParty] : [],
    target: parent.target,
    isConsultativeCallEnabled: parent.isConsultativeCallEnabled,
    parentReferenceId: parent.callid,
    isCallControlEnabled: parent.isCallControlEnabled,
    isMuted: parent.isMuted,
    audioElement: parent.audioElement,
    dtmf: parent.dtmf,
  };
}

/**
 * An omitted command becomes null. Each result has its own `parties` object, so calls don't share
 * one.
 */
export const createCallSupervision = (
  command: SessionSupervisionMode | null = null,
): CallSupervision => ({ command, parties: {}, interceptorParty: null });

const campaignModes: Record<number, CampaignMode> = {
  [CallDataCampaignMode.Progressive]: 'Progressive',
  [CallDataCampaignMode.Preview]: 'Preview',
  [CallDataCampaignMode.Predictive]: 'Predictive',
  [CallDataCampaignMode.Automatic]: 'Automatic',
};

/**
 * The mode arrives as a plain number, so a value outside the table gives undefined: 1 gives
 * 'Preview', 7 gives undefined.
 */
export const mapCallCampaignMode = (mode: number): CampaignMode | undefined => campaignModes[mode];

/** Returns null if any detail about the campaign or its dialing session is missing. */
export function mapCallCampaign(cdata: CallData | null): CallCampaign | null {
  // Only `campmode` is compared with undefined, because 0 is a valid mode (`Progressive`) that a
  // truthiness check would reject. For the other three, an empty string counts as missing.
  const { campid, campname, sessid, campmode } = cdata?.details ?? {};
  if (!campid || !campname || !sessid || campmode === undefined) return null;
  return {
    id: campid,
    name: campname,
    mode: mapCallCampaignMode(campmode),
    sessionId: sessid,
    status: 'preview',
    dispositionId: null,
    wrapUpRequired: false,
    doNotCall: false,
    confirmTimeout: null,
  };
}

const idleReasons: Record<string, IdleReason> = {
  Canceled: IdleReason.Canceled,
  Terminated: IdleReason.Terminated,
  Rejected: IdleReason.Rejected,
};

/** Converts the SIP library's reason for the end of a call to an `IdleReason`. */
export function mapIdleReason(cause: string): IdleReason {
  // A cause outside the table is logged and becomes `Unknown`, so an unexpected cause doesn't
  // interrupt the code that ends the call.
  const reason = idleReasons[cause];
  if (!reason) console.warn(`[MapIdleReason]: Unknown IdleReason ${cause}`);
  return reason ?? IdleReason.Unknown;
}
