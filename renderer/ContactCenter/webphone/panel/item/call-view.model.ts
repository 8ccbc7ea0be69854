import {
  isConsultativeCall,
  wasAnswered,
  WebphoneCampaignCallUtils,
  WebphoneSupervisionCallUtils,
} from '../../calls/call-rules.model';
import { getPartyNameOrNumber } from '../../calls/party-name.model';
import type { WebphoneCall } from '../../calls/webphone-call.model';

export type CallView = 'preview' | 'unknown' | 'wrap-up' | 'ringing' | 'progress';

const { isCampaignCallPreview, isCampaignCallWrapUp } = WebphoneCampaignCallUtils;
const { isSupervisionCall } = WebphoneSupervisionCallUtils;

/**
 * Returns a key for the layout of the card's buttons. When the key changes, the card briefly
 * ignores clicks, because the buttons have moved.
 */
export function getButtonLayout(call: WebphoneCall | null, hasOtherCalls: boolean): string {
  if (!call) return 'idle';
  const view = getCallView(call);
  if (view === 'ringing') return hasOtherCalls ? 'call waiting' : view;
  if (view !== 'progress') return view;
  if (isSupervisionCall(call)) return 'supervision';
  return isConsultativeCall(call) ? 'consultation' : view;
}

/** Returns a label for screen readers that names the people on the call. */
export function getCardLabel(call: WebphoneCall | null): string {
  if (!call) return 'Softphone';
  const { parties, startedParty } = call;
  const knownParties = parties.length === 0 && startedParty ? [startedParty] : parties;
  const names = knownParties.map(getPartyNameOrNumber).filter((name) => name !== '');
  return names.length > 0 ? `Call with ${names.join(', ')}` : 'Call';
}

export function getCallView(call: WebphoneCall): CallView {
  const isCampaignCallOffered = isCampaignCallPreview(call);
  if (isCampaignCallOffered) {
    const mode = call.campaign?.mode;
    if (mode === 'Preview') return 'preview';
    const isAlreadyDialled = mode === 'Progressive' || mode === 'Predictive';
    return isAlreadyDialled ? 'ringing' : 'unknown';
  }
  if (isCampaignCallWrapUp(call)) return 'wrap-up';
  return wasAnswered(call) ? 'progress' : 'ringing';
}
