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

/** Sorts the active call behind the others, which keep their order. */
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
 * Only the call right behind the active one can be taken to the front. One that has ended would only put
 * the client on hold: its outcome can be chosen where it is.
 */
export function maySwitchTo(calls: readonly WebphoneCall[], callid: string): boolean {
  const [behind, active] = calls.slice(-2);
  if (!active || behind?.callid !== callid) return false;
  if (isCallIdle(behind) && !isCallIdle(active)) return false;
  const mayLeave = isCallIdle(active) || (active.isCallControlEnabled && wasAnswered(active));
  return mayLeave && maySwitch(behind) && maySwitch(active);
}

/** The user talks on another card, also while somebody rings before it. */
export function isBehindTalk(
  calls: readonly WebphoneCall[],
  active: WebphoneCall | undefined,
  callid: string | null,
): boolean {
  if (!active || active.callid === callid) return false;
  if (!isCallIdle(active) && !isRingingHere(active)) return true;
  return calls.some((call) => call.callid !== callid && isTalkingOrDialling(call));
}

/**
 * What becomes of the idle card. It has nothing to do beside a call, but a number that was half typed
 * when somebody called is still there afterwards.
 */
export function placeIdleCard(
  calls: readonly WebphoneCall[],
  { isLarge, phoneNumber }: { isLarge: boolean; phoneNumber: string },
): 'shown' | 'hidden' | 'gone' {
  const [call] = calls;
  if (!call) return 'shown';
  const isRinging = calls.length === 1 && isIncomingCall(call) && !wasAnswered(call);
  if (isLarge && isRinging) return 'shown';
  return phoneNumber && !isOutgoingCall(call) ? 'hidden' : 'gone';
}
