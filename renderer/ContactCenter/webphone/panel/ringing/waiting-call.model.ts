import {
  isCallIdle,
  isOutgoingCall,
  isTalking,
  WebphoneSupervisionCallUtils,
} from '../../calls/call-rules.model';
import type { WebphoneCall } from '../../calls/webphone-call.model';

/**
 * Whom the agent has to leave to answer another call: the call that they talk in or dial, else the one
 * that they had before. Nobody is left who merely rings here too.
 */
export function findCallToLeave(
  calls: readonly WebphoneCall[],
  ringingId: string,
  previousId: string | undefined,
): WebphoneCall | undefined {
  const own = calls.filter(
    (call) =>
      call.callid !== ringingId && (isTalking(call) || (isOutgoingCall(call) && !isCallIdle(call))),
  );
  return own.find(({ isHold }) => !isHold) ?? own.find(({ callid }) => callid === previousId);
}

/** The platform refuses to hold anything else. */
export const mayHold = (call: WebphoneCall): boolean =>
  isTalking(call) && !WebphoneSupervisionCallUtils.isSupervisionCall(call);
