/*
 * Projects the current state of a call onto its interaction, so that the interaction shows this
 * call as its latest request. The direction selects the wording of the end state and the extra
 * fields, while the idle and answered checks decide which state applies. Where a state is set, a
 * running call gets a realtime status and an ended call gets a final state, not both. The
 * interaction passed in is not modified.
 */
import type { Interaction } from '@data/interactions/interaction.model';
import type { CallState, CallStatus } from '@data/interactions/request.model';
import { isCallIdle, wasAnswered, WebphoneCampaignCallUtils } from './call-rules.model';
import type { WebphoneCall } from './webphone-call.model';

/** Returns a copy of the interaction with the call as its last request. */
export function mapInteractionByCall(interaction: Interaction, call: WebphoneCall): Interaction {
  const interactionWithCall = {
    ...interaction,
    lastRequestType: 'Call',
    requestGuid: call.guid ?? undefined,
    isVoicemail: false,
    hasConnectedUsers: wasAnswered(call),
    unanswered: false,
    accessedByCurrentUser: true,
    hasServiceTime: false,
  } satisfies Interaction;
  switch (call.direction) {
    case 'Incoming': {
      const incomingCall: Interaction = {
        ...interactionWithCall,
        ...getCallState(call, { answered: 'Accepted', unanswered: 'Missed' }),
        lastRequestDirection: 'Inbound',
      };
      // An incoming call moves the request time only once it has ended, whereas a placed call sets
      // it each time it is mapped.
      return isCallIdle(call) ? { ...incomingCall, lastRequestTime: new Date() } : incomingCall;
    }
    case 'Outgoing':
      return {
        ...interactionWithCall,
        ...getStateOfPlacedCall(call),
        lastRequestDirection: 'Outbound',
      };
    case 'Outcamp':
      // A previewed call returns before the state, direction and campaign are set, so those keep
      // the interaction's earlier values.
      if (WebphoneCampaignCallUtils.isCampaignCallPreview(call)) return interactionWithCall;
      return {
        ...interactionWithCall,
        ...getStateOfPlacedCall(call),
        lastRequestDirection: 'Outcamp',
        campaign: toCampaign(interaction, call),
      };
    default:
      throw new Error(`[MapInteractionByCall]: Unknown direction ${call.direction}`);
  }
}

const getStateOfPlacedCall = (call: WebphoneCall) => ({
  ...getCallState(call, { answered: 'Connected', unanswered: 'Unanswered' }),
  lastRequestTime: new Date(),
});

function getCallState(
  call: WebphoneCall,
  endStates: { answered: CallState; unanswered: CallState },
) {
  if (!isCallIdle(call)) {
    // Both keys are present in either case, one of them undefined, because the result is spread
    // over the interaction. Leaving a key out would keep the value of an earlier call.
    return { lastCallState: undefined, lastCallRealtimeStatus: toCallStatus(call) };
  }
  const lastCallState = wasAnswered(call) ? endStates.answered : endStates.unanswered;
  return { lastCallState, lastCallRealtimeStatus: undefined };
}

/** Returns the status of a call that hasn't ended yet. */
export function toCallStatus(call: WebphoneCall): CallStatus {
  if (!wasAnswered(call)) return 'Ringing';
  return call.isHold ? 'Hold' : 'Ongoing';
}

function toCampaign(interaction: Interaction, { callid, campaign }: WebphoneCall) {
  if (!campaign) {
    throw new Error(`[MapOutcampInteraction]: Campaign object was not found for call ${callid}`);
  }
  return {
    ...interaction.campaign,
    id: campaign.id,
    agentDispositionId: campaign.dispositionId ?? undefined,
  };
}
