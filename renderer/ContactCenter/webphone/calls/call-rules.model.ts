import { isSamePhone, normalizePhone } from '@core/utils/phone-utils.model';
import type { CallParty, WebphoneCall } from './webphone-call.model';

/** Supervisions dial this number. */
export const ECHO_NUMBER = '000';

export const isEchoNumber = (number: string): boolean => number === ECHO_NUMBER;

/** Stays true after the end of the call. See `isTalking`. */
export const wasAnswered = ({ connectedDate }: WebphoneCall): boolean => !!connectedDate;
/** True also while the call is on hold, but not after its end. */
export const isTalking = ({ connectedDate, idleDate }: WebphoneCall): boolean =>
  !!connectedDate && !idleDate;
export const isCallOnHold = ({ isHold }: WebphoneCall): boolean => isHold;
export const isCallIdle = ({ idleDate }: WebphoneCall): boolean => !!idleDate;
export const isIncomingCall = ({ direction }: WebphoneCall): boolean => direction === 'Incoming';
/** True for incoming calls and campaign calls that wait for this user to answer. */
export const isRingingHere = (call: WebphoneCall): boolean =>
  (isIncomingCall(call) || isCampaignCall(call)) && !wasAnswered(call) && !isCallIdle(call);
/** The user hears the other side, or waits for them to pick up. */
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

/** The user tests their own microphone and speaker. */
export function isEchoCall(call: WebphoneCall): boolean {
  const { displayName, number = '' } = call.startedParty ?? {};
  return isOutgoingCall(call) && (displayName ?? number).toLowerCase() === 'echo';
}

/** Numbers like 0 and 10 are test lines, unless a colleague has them. */
export function isEchoOrTestCall(call: WebphoneCall): boolean {
  if (isEchoCall(call)) return true;
  if (!isOutgoingCall(call) || isInternalCall(call)) return false;
  const digits = normalizePhone(call.startedParty?.number ?? '', { omitPlus: true });
  const number = digits.replace(/^1/, '');
  return !isEchoNumber(number) && /^0*$/.test(number);
}

export const hasPartyNumber = ({ parties }: WebphoneCall, number: string): boolean =>
  parties.some((party) => isSamePhone(party.number, number));

export const isPresent = <T>(value: T): value is NonNullable<T> => value != null;

export type RingChoice = 'none' | 'own' | 'call waiting' | 'campaign';

/**
 * Returns the ring for the calls that wait to be answered. The latest of them decides. A campaign
 * preview rings only once, and a supervision doesn't ring.
 */
export function chooseRing(calls: readonly WebphoneCall[]): RingChoice {
  const isPreview = WebphoneCampaignCallUtils.isCampaignCallPreviewMode;
  const needsRing = (call: WebphoneCall) =>
    isRingingHere(call) && !call.supervision.command && !(isPreview(call) && call.hasRung);
  const latest = calls.findLast(needsRing);
  if (!latest) return 'none';
  if (isPreview(latest)) return 'campaign';
  return calls.length > 1 ? 'call waiting' : 'own';
}

/**
 * Returns the call that must be held or ended before the user can answer another one: the one in which
 * they talk or dial, otherwise the previous one if it is still connected.
 */
export function findCallToLeave(
  calls: readonly WebphoneCall[],
  answered: string,
  previous: string | undefined,
): WebphoneCall | undefined {
  const others = calls.filter(
    (call) => call.callid !== answered && !isCallIdle(call) && !isRingingHere(call),
  );
  return others.find(isTalkingOrDialling) ?? others.find(({ callid }) => callid === previous);
}

/**
 * Returns the call that comes to the front when the one there has gone: the one in which the user talks,
 * otherwise the one that was in front last.
 */
export function findNextInFront(calls: readonly WebphoneCall[]): WebphoneCall | undefined {
  const running = calls.filter((call) => !isCallIdle(call));
  const latestFirst = running.toSorted((a, b) => Number(b.frontDate) - Number(a.frontDate));
  return running.find(isTalkingOrDialling) ?? latestFirst[0] ?? calls[0];
}

/** An ended call, which waits for its outcome, has no hold to change. */
export const maySwitch = (call: WebphoneCall): boolean => call.canSwitch || isCallIdle(call);

/** The platform refuses to hold a call that is still dialled, or one that only supervises. */
export const canBeHeld = (call: WebphoneCall): boolean =>
  isTalking(call) && !WebphoneSupervisionCallUtils.isSupervisionCall(call);

/** The agent has to choose an outcome after the call. */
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
  /** The dialer ended this attempt by itself and will call again, so the call is not shown anywhere. */
  doesCampaignCallKeepCalling: (call: WebphoneCall) =>
    (hasMode(call, 'Progressive') || hasMode(call, 'Predictive')) &&
    !wasAnswered(call) &&
    !!call.idleReason &&
    call.idleReason.origin !== 'remote',
} as const;

export const WebphoneSupervisionCallUtils = {
  /** A call that was taken over counts as an ordinary one. */
  isSupervisionCall: ({ supervision: { command } }: WebphoneCall) =>
    !!command && command !== 'Intercept',
  isCallIntercepted: ({ supervision }: WebphoneCall) => !!supervision.interceptorParty,
} as const;

/**
 * Returns the client who has taken the place of the one with whom the call began, now that these
 * parties are on it: after a transfer, or when the others have left a conference. They stay it when
 * somebody joins them.
 */
export function findSuccessor(
  { startedParty, successor }: WebphoneCall,
  parties: readonly CallParty[],
): CallParty | null {
  const [party, ...others] = parties.filter(({ role }) => !role); // without supervisors
  if (!party || party.user || others.length > 0) return successor;
  return startedParty && isSamePhone(party.number, startedParty.number) ? null : party;
}

/**
 * Returns whose call it is: with whom it began, or the client who has taken their place. The outcome
 * of a campaign call is always for the client whom the dialer has called.
 */
export const findOtherSide = (call: WebphoneCall): CallParty | null =>
  (!WebphoneCampaignCallUtils.isCampaignCallWrapUp(call) && call.successor) || call.startedParty;

/** The user talks, or is about to talk, with a client, and should see that client's history. */
export function isClientConversation(call: WebphoneCall): boolean {
  const { isCampaignCallAccepted } = WebphoneCampaignCallUtils;
  if (call.supervision.command === 'Intercept' || isCampaignCallAccepted(call)) return true;
  if (findOtherSide(call)?.user) return false;
  if (isIncomingCall(call)) return isTalking(call);
  const isOther = isEchoOrTestCall(call) || WebphoneSupervisionCallUtils.isSupervisionCall(call);
  return isOutgoingCall(call) && !isOther;
}

const supervisionRetryPolicy = { retryAttempts: 1 };

/** Only a supervision that changes its mode is dialled again. */
export const WebphoneRetryPolicy = {
  getRetryPolicy: ({ link, supervision }: WebphoneCall) =>
    link && supervision.command ? supervisionRetryPolicy : null,
  isRetryAllowed(call: WebphoneCall): boolean {
    const policy = this.getRetryPolicy(call);
    return (
      call.retrying && !!policy && call.retryingAttempts <= policy.retryAttempts && !call.idleDate
    );
  },
} as const;

/**
 * Returns how far a supervision is in changing its mode. The platform has no command for that, so the
 * call is ended and then dialled again in the new mode.
 */
export function getModeChange(call: WebphoneCall): 'none' | 'ending' | 'dialling' {
  if (!call.retrying) return 'none';
  return WebphoneRetryPolicy.isRetryAllowed(call) ? 'ending' : 'dialling';
}
