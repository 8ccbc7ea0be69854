import { hasManyParties } from '../../calls/call-rules.model';
import type { WebphoneCall } from '../../calls/webphone-call.model';

export type ControlSituation = {
  /** The screen that is open on the call's card, for example the dial pad. Null if none is open. */
  callState: string | null;
  dialpadState: 'small' | 'large';
  call: WebphoneCall;
  /** Whether this is the active call and still in progress. */
  isActive: boolean;
  /**
   * Whether the softphone is connected to the platform. Without a connection, the call continues
   * but can only be muted.
   */
  hasLine: boolean;
  hasNumbersForClientCalls: boolean;
};

export type CallControls = {
  mayHold: boolean;
  mayMute: boolean;
  mayTransfer: boolean;
  mayAddToCall: boolean;
  mayMerge: boolean;
  mayDial: boolean;
};

export function getCallControls(situation: ControlSituation): CallControls {
  const { call, callState, dialpadState, isActive, hasLine, hasNumbersForClientCalls } = situation;
  const isOnLine = isActive && hasLine;
  const isControllable = isOnLine && call.isCallControlEnabled;
  const isChoosingPerson = callState === 'transfer' || callState === 'consultative';
  const isDialingOtherPerson = isChoosingPerson && dialpadState === 'large';
  return {
    mayHold: isControllable,
    mayMute: isActive && call.supervision.command !== 'Spy',
    mayTransfer: isControllable && !call.isTransferring,
    mayAddToCall: isControllable && call.isConsultativeCallEnabled && !call.consultativeReferenceId,
    mayMerge: isControllable,
    mayDial: isOnLine && hasNumbersForClientCalls && !hasManyParties(call) && !isDialingOtherPerson,
  };
}
