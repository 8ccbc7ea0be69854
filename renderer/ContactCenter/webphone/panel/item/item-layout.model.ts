import { hasManyParties, WebphoneCampaignCallUtils } from '../../calls/call-rules.model';
import type { WebphoneCall } from '../../calls/webphone-call.model';

export type ItemSituation = {
  state: 'small' | 'large';
  settingsState: 'hidden' | 'visible';
  /** The screen that is open for the card's call. Null if none is open. */
  callState: string | null;
  hasCall: boolean;
  isLoading: boolean;
  isEmergencyAddressRequired: boolean;
  /** False only if the user definitely has no business number, not while the numbers are still loading. */
  hasNumbers: boolean;
  hasNumbersForCall: boolean;
};

export type ItemLayout = {
  /** Whether the loading placeholder is visible. During a call, reloading data doesn't hide the buttons. */
  isSkeleton: boolean;
  hasSettings: boolean;
  hasDisplay: boolean;
  hasDialpad: boolean;
  hasBottomBar: boolean;
  notice: 'emergency' | 'numbers' | null;
};

/** Decides which views a card shows. */
export function layOutItem(situation: ItemSituation): ItemLayout {
  const { state, hasCall, callState, hasNumbers, hasNumbersForCall } = situation;
  const isLarge = state === 'large';
  const hasSettings = situation.settingsState === 'visible';
  const isEmergency = !hasCall && situation.isEmergencyAddressRequired;
  const lacksNumbers = !hasCall && !hasNumbers;
  const hasPlaceForKeys = hasCall
    ? isLarge && callState !== null && callState !== 'campaign'
    : !isEmergency && !lacksNumbers;
  // If none of the user's numbers can call clients, hide the idle card's dial pad. Colleagues can still
  // be called from the list. During a call, transfers need no business number, so keep the dial pad.
  const mayCallOnlyColleagues = hasPlaceForKeys && isLarge && !hasCall && !hasNumbersForCall;
  const isNumberMissing = isLarge ? mayCallOnlyColleagues && !hasSettings : lacksNumbers;
  return {
    isSkeleton: situation.isLoading && !isLarge && !hasCall,
    hasSettings,
    hasDisplay: isLarge && !hasSettings,
    hasDialpad: hasPlaceForKeys && !hasSettings && !mayCallOnlyColleagues,
    hasBottomBar: isLarge && !hasCall && !lacksNumbers,
    notice: isEmergency && !isLarge ? 'emergency' : isNumberMissing ? 'numbers' : null,
  };
}

export type ChevronSituation = {
  state: 'small' | 'large';
  hover: boolean;
  call: WebphoneCall | null;
  /** Whether no other call is active. */
  isActive: boolean;
};

/**
 * Whether the card has a button to expand or collapse it. Ordinary calls don't need one, because their
 * other buttons expand the card.
 */
export function hasChevron({ state, hover, call, isActive }: ChevronSituation): boolean {
  const isLarge = state === 'large';
  if (call && hasCampaignDetails(call, hover)) return true;
  return (hover || isLarge) && isActive && (!call || hasManyParties(call) || isLarge);
}

/** Whether the user can open the campaign details, which show the client and the possible outcomes. */
function hasCampaignDetails(call: WebphoneCall, hover: boolean): boolean {
  const { isCampaignCallPreview, isCampaignCallWrapUp } = WebphoneCampaignCallUtils;
  if (isCampaignCallPreview(call) || isCampaignCallWrapUp(call)) return true;
  return hover && call.direction === 'Outcamp' && !call.connectedDate;
}
