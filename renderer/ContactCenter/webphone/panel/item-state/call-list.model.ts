import {
  isCallIdle,
  isIncomingCall,
  isOutgoingCall,
  isRingingHere,
  isTalkingOrDialling,
  maySwitch,
  wasAnswered,
} from '../../calls/call-rules.model';
import type { WebphoneCall } from '../../calls/webphone-call.model';

type ListedCall = Pick<WebphoneCall, 'callid'>;

/** Sorts the active call last. The other calls keep their order. */
export function compareCallsActiveLast(
  activeId: string | null,
  a: ListedCall,
  b: ListedCall,
): number {
  if (a.callid === activeId) return 1;
  return b.callid === activeId ? -1 : 0;
}

export const isSameCallList = (a: readonly ListedCall[], b: readonly ListedCall[]): boolean =>
  a.length === b.length && a.every(({ callid }, position) => callid === b[position]?.callid);

/**
 * Whether the user can bring this call's card to the front. This works only for the card directly
 * behind the front card. An ended call stays behind an ongoing call.
 */
export function maySwitchTo(callsActiveLast: readonly WebphoneCall[], callid: string): boolean {
  const activeCall = callsActiveLast.at(-1);
  const callBehind = callsActiveLast.at(-2);
  if (!activeCall || callBehind?.callid !== callid) return false;
  if (isCallIdle(activeCall)) return maySwitch(callBehind);
  if (isCallIdle(callBehind)) return false;
  const mayLeaveActiveCall = activeCall.isCallControlEnabled && wasAnswered(activeCall);
  return mayLeaveActiveCall && maySwitch(activeCall) && maySwitch(callBehind);
}

/**
 * Whether the user is on a call other than `callid`. Always false if `callid` is the active call.
 */
export function isUserOnOtherCall(
  calls: readonly WebphoneCall[],
  activeCall: WebphoneCall | undefined,
  callid: string | null,
): boolean {
  const isThisCallActive = activeCall?.callid === callid;
  if (!activeCall || isThisCallActive) return false;
  const isOnActiveCall = !isCallIdle(activeCall) && !isRingingHere(activeCall);
  if (isOnActiveCall) return true;
  return calls.some((call) => call.callid !== callid && isTalkingOrDialling(call));
}

/**
 * Decides whether the idle card stays visible during calls. If the user has typed part of a number,
 * the card is hidden instead of removed, so that the number is still there after an incoming call.
 */
export function getIdleCardVisibility(
  calls: readonly WebphoneCall[],
  { isLarge, phoneNumber }: { isLarge: boolean; phoneNumber: string },
): 'shown' | 'hidden' | 'gone' {
  const [firstCall] = calls;
  if (!firstCall) return 'shown';
  const isUnanswered = isIncomingCall(firstCall) && !wasAnswered(firstCall);
  const hasOnlyUnansweredCall = calls.length === 1 && isUnanswered;
  if (isLarge && hasOnlyUnansweredCall) return 'shown';
  const isConsultation = firstCall.detailsType === 'consult';
  const wasTypedNumberDialled = isOutgoingCall(firstCall) && !isConsultation;
  const mustKeepTypedNumber = phoneNumber !== '' && !wasTypedNumberDialled;
  return mustKeepTypedNumber ? 'hidden' : 'gone';
}
