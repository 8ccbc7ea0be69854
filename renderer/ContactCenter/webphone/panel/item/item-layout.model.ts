import { hasManyParties, WebphoneCampaignCallUtils } from '../../calls/call-rules.model';
import type { WebphoneCall } from '../../calls/webphone-call.model';

export type ItemSituation = {
  state: 'small' | 'large';
  settingsState: 'hidden' | 'visible';
  /** The screen that is open beside the call. */
  callState: string | null;
  hasCall: boolean;
  isLoading: boolean;
  isEmergencyAddressRequired: boolean;
  /** False only when it is known that the user has none. */
  hasNumbers: boolean;
  hasNumbersForCall: boolean;
};

export type ItemLayout = {
  /** Only the idle card waits: a running call keeps its buttons whatever is loaded again. */
  isSkeleton: boolean;
  hasSettings: boolean;
  hasDisplay: boolean;
  hasDialpad: boolean;
  hasBottomBar: boolean;
  notice: 'emergency' | 'numbers' | null;
};

/** Returns the views of which a card consists. */
export function layOutItem(situation: ItemSituation): ItemLayout {
  const { state, hasCall, callState, hasNumbers, hasNumbersForCall } = situation;
  const isLarge = state === 'large';
  const hasSettings = situation.settingsState === 'visible';
  const isEmergency = !hasCall && situation.isEmergencyAddressRequired;
  const lacksNumbers = !hasCall && !hasNumbers;
  const hasPlaceForKeys = hasCall
    ? isLarge && callState !== null && callState !== 'campaign'
    : !isEmergency && !lacksNumbers;
  // Colleagues can still be called from the list. A call needs no number of one's own to be passed on.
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
  /** No other call is active. */
  isActive: boolean;
};

/** A plain call opens its screens by its own buttons. */
export function hasChevron({ state, hover, call, isActive }: ChevronSituation): boolean {
  const isLarge = state === 'large';
  if (call && hasCampaignDetails(call, hover)) return true;
  return (hover || isLarge) && isActive && (!call || hasManyParties(call) || isLarge);
}

/** They show whom the agent is about to call, and which outcomes there are to choose from. */
function hasCampaignDetails(call: WebphoneCall, hover: boolean): boolean {
  const { isCampaignCallPreview, isCampaignCallWrapUp } = WebphoneCampaignCallUtils;
  if (isCampaignCallPreview(call) || isCampaignCallWrapUp(call)) return true;
  return hover && call.direction === 'Outcamp' && !call.connectedDate;
}
