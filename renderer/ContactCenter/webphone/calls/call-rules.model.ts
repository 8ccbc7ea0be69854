import { isSamePhone, normalizePhone } from '@core/utils/phone-utils.model';
import type { CallParty, WebphoneCall } from './webphone-call.model';

/** The number that is dialled to supervise a call. */
export const ECHO_NUMBER = '000';

export const isEchoNumber = (number: string): boolean => number === ECHO_NUMBER;

/** Whether the call was ever connected. Unlike `isTalking`, this stays true after the call. */
export const wasAnswered = ({ connectedDate }: WebphoneCall): boolean => !!connectedDate;
/** Whether the call is connected. A call on hold counts as connected. */
export const isTalking = ({ connectedDate, idleDate }: WebphoneCall): boolean =>
  !!connectedDate && !idleDate;
export const isCallOnHold = ({ isHold }: WebphoneCall): boolean => isHold;
export const isCallIdle = ({ idleDate }: WebphoneCall): boolean => !!idleDate;
export const isIncomingCall = ({ direction }: WebphoneCall): boolean => direction === 'Incoming';
/** True for an incoming call or a campaign call while this user can still answer it. */
export const isRingingHere = (call: WebphoneCall): boolean =>
  (isIncomingCall(call) || isCampaignCall(call)) && !wasAnswered(call) && !isCallIdle(call);
/** True while the user is talking or waiting for the other side to pick up. */
export const isTalkingOrDialling = (call: WebphoneCall): boolean =>
  !call.isHold && !isCallIdle(call) && !isRingingHere(call);
export const isOutgoingCall = ({ direction }: WebphoneCall): boolean => direction === 'Outgoing';
export const isCampaignCall = ({ direction, campaign }: WebphoneCall): boolean =>
  direction === 'Outcamp' && !!campaign?.id;
export const isConsultativeCall = ({ parentReferenceId }: WebphoneCall): boolean =>
  !!parentReferenceId;
export const hasConsultativeCall = ({ consultativeReferenceId }: WebphoneCall): boolean =>
  !!consultativeReferenceId;
export const isInternalCall = ({ startedParty }: WebphoneCall): boolean => !!startedParty?.user;
export const hasManyParties = ({ parties }: WebphoneCall): boolean => parties.length > 1;
export const isAutoAnswerCall = ({ autoAnswerSecs }: WebphoneCall): boolean =>
  autoAnswerSecs !== null;

/** Whether the user is testing their microphone and speaker. */
export function isEchoCall(call: WebphoneCall): boolean {
  const { displayName, number = '' } = call.startedParty ?? {};
  return isOutgoingCall(call) && (displayName ?? number).toLowerCase() === 'echo';
}

/**
 * Whether the user is calling the echo test or a test line. Test lines have numbers such as 0 and
 * 10.
 */
export function isEchoOrTestCall(call: WebphoneCall): boolean {
  if (isEchoCall(call)) return true;
  if (!isOutgoingCall(call) || isInternalCall(call)) return false;
  const digits = normalizePhone(call.startedParty?.number ?? '', { omitPlus: true });
  const digitsAfterLeadingOne = digits.replace(/^1/, '');
  const isSupervisionNumber = isEchoNumber(digitsAfterLeadingOne);
  const isTestLine = /^0*$/.test(digitsAfterLeadingOne) && !isSupervisionNumber;
  return isTestLine;
}

export const hasPartyNumber = ({ parties }: WebphoneCall, number: string): boolean =>
  parties.some((party) => isSamePhone(party.number, number));

export const isPresent = <T>(value: T): value is NonNullable<T> => value != null;

export type RingChoice = 'none' | 'own' | 'call waiting' | 'campaign';

/**
 * Chooses the ringtone for the latest unanswered call. A campaign preview rings only once, and
 * supervision calls don't ring.
 */
export function chooseRing(calls: readonly WebphoneCall[]): RingChoice {
  const { isCampaignCallPreviewMode } = WebphoneCampaignCallUtils;
  const needsRingtone = (call: WebphoneCall) => {
    if (!isRingingHere(call) || call.supervision.command) return false;
    const hasPreviewRung = isCampaignCallPreviewMode(call) && call.hasRung;
    return !hasPreviewRung;
  };
  const latestRingingCall = calls.findLast(needsRingtone);
  if (!latestRingingCall) return 'none';
  if (isCampaignCallPreviewMode(latestRingingCall)) return 'campaign';
  return calls.length > 1 ? 'call waiting' : 'own';
}

/**
 * Returns the call that the user has to hold or end before answering another call. This is the call
 * that the user is on, or else the previously active call.
 */
export function findCallToLeave(
  calls: readonly WebphoneCall[],
  answeredCallid: string,
  previousCallid: string | undefined,
): WebphoneCall | undefined {
  const otherCalls = calls.filter(
    (call) => call.callid !== answeredCallid && !isCallIdle(call) && !isRingingHere(call),
  );
  return (
    otherCalls.find(isTalkingOrDialling) ??
    otherCalls.find(({ callid }) => callid === previousCallid)
  );
}

/**
 * Returns the call to show after the active one is removed: the call that the user is on, or else
 * the most recently active one.
 */
export function findNextActiveCall(calls: readonly WebphoneCall[]): WebphoneCall | undefined {
  const ongoingCalls = calls.filter((call) => !isCallIdle(call));
  const currentCall = ongoingCalls.find(isTalkingOrDialling);
  if (currentCall) return currentCall;
  const [latestActiveCall] = ongoingCalls.toSorted(
    (a, b) => Number(b.lastActiveDate) - Number(a.lastActiveDate),
  );
  return latestActiveCall ?? calls[0];
}

/**
 * Whether the user can switch to or from this call. This is always possible for an ended call,
 * because it doesn't have to be held.
 */
export const maySwitch = (call: WebphoneCall): boolean => call.canSwitch || isCallIdle(call);

/** The platform refuses to hold supervision calls and unanswered calls. */
export const canBeHeld = (call: WebphoneCall): boolean =>
  isTalking(call) && !WebphoneSupervisionCallUtils.isSupervisionCall(call);

/** Whether the agent has to choose an outcome after the call. */
export const isWrapUpRequired = (call: WebphoneCall): boolean =>
  isCampaignCall(call) &&
  !WebphoneSupervisionCallUtils.isCallIntercepted(call) &&
  !!call.campaign?.wrapUpRequired;

const hasMode = (call: WebphoneCall, mode: string) =>
  isCampaignCall(call) && call.campaign?.mode === mode;
const hasStatus = (call: WebphoneCall, status: string) =>
  isCampaignCall(call) && call.campaign?.status === status;

export const WebphoneCampaignCallUtils = {
  isCampaignCallPreviewMode: (call: WebphoneCall) => hasMode(call, 'Preview'),
  isCampaignCallProgressiveMode: (call: WebphoneCall) => hasMode(call, 'Progressive'),
  isCampaignPredictiveMode: (call: WebphoneCall) => hasMode(call, 'Predictive'),
  isCampaignCallPreview: (call: WebphoneCall) => hasStatus(call, 'preview'),
  isCampaignCallAccepted: (call: WebphoneCall) => hasStatus(call, 'accepted'),
  isCampaignCallWrapUp: (call: WebphoneCall) => hasStatus(call, 'wrapup'),
  /**
   * Whether the dialer has given up on this call and will call the client again. Such a call isn't
   * shown in the history or the list of interactions.
   */
  doesCampaignCallKeepCalling: (call: WebphoneCall) =>
    (hasMode(call, 'Progressive') || hasMode(call, 'Predictive')) &&
    !wasAnswered(call) &&
    !!call.idleReason &&
    call.idleReason.origin !== 'remote',
} as const;

export const WebphoneSupervisionCallUtils = {
  /** False for a call that the supervisor has taken over, because it is now an ordinary call. */
  isSupervisionCall: ({ supervision: { command } }: WebphoneCall) =>
    !!command && command !== 'Intercept',
  isCallIntercepted: ({ supervision }: WebphoneCall) => !!supervision.interceptorParty,
} as const;

/**
 * Returns the client who has replaced `startedParty`, for example after a transfer. Somebody who
 * only joins the call doesn't count.
 */
export function findSuccessor(
  { startedParty, successor: previousSuccessor }: WebphoneCall,
  parties: readonly CallParty[],
): CallParty | null {
  const isSupervisor = ({ role }: CallParty) => !!role;
  const [party, ...otherParties] = parties.filter((member) => !isSupervisor(member));
  const isAloneWithClient = party !== undefined && !party.user && otherParties.length === 0;
  if (!isAloneWithClient) return previousSuccessor;
  const isOriginalClient = !!startedParty && isSamePhone(party.number, startedParty.number);
  return isOriginalClient ? null : party;
}

/**
 * Returns the client or colleague on the other side, who may have replaced `startedParty`. During
 * the wrap-up of a campaign call, this is always the client whom the dialer called.
 */
export function findOtherSide(call: WebphoneCall): CallParty | null {
  const { startedParty, successor } = call;
  if (WebphoneCampaignCallUtils.isCampaignCallWrapUp(call)) return startedParty;
  return successor ?? startedParty;
}

/**
 * Whether the user is talking to a client or dialling one. The agent page then shows the client's
 * history.
 */
export function isClientConversation(call: WebphoneCall): boolean {
  const { isCampaignCallAccepted } = WebphoneCampaignCallUtils;
  if (call.supervision.command === 'Intercept' || isCampaignCallAccepted(call)) return true;
  const isWithColleague = !!findOtherSide(call)?.user;
  if (isWithColleague) return false;
  if (isIncomingCall(call)) return isTalking(call);
  if (isEchoOrTestCall(call) || WebphoneSupervisionCallUtils.isSupervisionCall(call)) return false;
  return isOutgoingCall(call);
}

const supervisionRetryPolicy = { retryAttempts: 1 };

/** A supervision call is redialled to change its mode. Other calls are never redialled. */
export const WebphoneRetryPolicy = {
  getRetryPolicy: ({ link, supervision }: WebphoneCall) =>
    link && supervision.command ? supervisionRetryPolicy : null,
  isRetryAllowed(call: WebphoneCall): boolean {
    const policy = this.getRetryPolicy(call);
    if (!policy || !call.retrying || isCallIdle(call)) return false;
    return call.retryingAttempts <= policy.retryAttempts;
  },
} as const;

/**
 * Returns the progress of changing the mode of a supervision call. The platform can't change the
 * mode during a call, so the call is ended and then redialled in the new mode.
 */
export function getSupervisionModeChange(call: WebphoneCall): 'none' | 'ending' | 'dialling' {
  if (!call.retrying) return 'none';
  return WebphoneRetryPolicy.isRetryAllowed(call) ? 'ending' : 'dialling';
}
