import { hasManyParties } from '../../calls/call-rules.model';
import type { WebphoneCall } from '../../calls/webphone-call.model';

export type ControlSituation = {
  /** The screen that is open beside the call. */
  callState: string | null;
  dialpadState: 'small' | 'large';
  call: WebphoneCall;
  /** No other call is in front, and this one has not ended. */
  isActive: boolean;
  /** A call outlives its line, but then only the microphone can be changed. */
  hasLine: boolean;
  hasNumbersForCall: boolean;
};

export type CallControls = {
  mayHold: boolean;
  mayMute: boolean;
  mayTransfer: boolean;
  mayAddToCall: boolean;
  mayMerge: boolean;
  mayDial: boolean;
};

/** What the user can do with a connected call at the moment. */
export function getCallControls(situation: ControlSituation): CallControls {
  const { call, callState, dialpadState, isActive, hasLine } = situation;
  const isControllable = isActive && hasLine && call.isCallControlEnabled;
  const areKeysInUse =
    dialpadState === 'large' && (callState === 'transfer' || callState === 'consultative');
  return {
    mayHold: isControllable,
    mayMute: isActive && call.supervision.command !== 'Spy',
    mayTransfer: isControllable && !call.isTransferring,
    mayAddToCall: isControllable && call.isConsultativeCallEnabled && !call.consultativeReferenceId,
    mayMerge: isControllable,
    mayDial:
      isActive && hasLine && situation.hasNumbersForCall && !hasManyParties(call) && !areKeysInUse,
  };
}
