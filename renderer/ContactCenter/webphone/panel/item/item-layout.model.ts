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
  /** False only if the business numbers have loaded and the user has none. */
  hasNumbers: boolean;
  hasNumbersForClientCalls: boolean;
};

export type ItemLayout = {
  /**
   * Whether the loading placeholder is visible. Always false during a call, so that the buttons
   * stay visible.
   */
  isSkeleton: boolean;
  hasSettings: boolean;
  hasDisplay: boolean;
  hasDialpad: boolean;
  hasBottomBar: boolean;
  notice: 'emergency' | 'numbers' | null;
};

/** Decides which views a card shows. */
export const layOutItem = (situation: ItemSituation): ItemLayout =>
  situation.hasCall ? layOutCallCard(situation) : layOutIdleCard(situation);

/** The dial pad is available even without a business number, because transfers don't need one. */
function layOutCallCard({ state, settingsState, callState }: ItemSituation): ItemLayout {
  const isLarge = state === 'large';
  const hasSettings = settingsState === 'visible';
  const isDialpadOpen = callState !== null && callState !== 'campaign';
  return {
    isSkeleton: false,
    hasSettings,
    hasDisplay: isLarge && !hasSettings,
    hasDialpad: isLarge && isDialpadOpen && !hasSettings,
    hasBottomBar: false,
    notice: null,
  };
}

function layOutIdleCard(situation: ItemSituation): ItemLayout {
  const { isEmergencyAddressRequired, hasNumbers, hasNumbersForClientCalls } = situation;
  const isLarge = situation.state === 'large';
  const hasSettings = situation.settingsState === 'visible';
  const mayCall = hasNumbers && !isEmergencyAddressRequired;
  const mayCallOnlyColleagues = mayCall && !hasNumbersForClientCalls;
  const isContactListEnough = isLarge && mayCallOnlyColleagues;
  const largeCardNotice = mayCallOnlyColleagues && !hasSettings ? 'numbers' : null;
  return {
    isSkeleton: situation.isLoading && !isLarge,
    hasSettings,
    hasDisplay: isLarge && !hasSettings,
    hasDialpad: mayCall && !isContactListEnough && !hasSettings,
    hasBottomBar: isLarge && hasNumbers,
    notice: isLarge ? largeCardNotice : getSmallCardNotice(situation),
  };
}

function getSmallCardNotice(situation: ItemSituation): ItemLayout['notice'] {
  if (situation.isEmergencyAddressRequired) return 'emergency';
  return situation.hasNumbers ? null : 'numbers';
}

export type ChevronSituation = {
  state: 'small' | 'large';
  hover: boolean;
  call: WebphoneCall | null;
  /** Whether this card is in front of the others. */
  isInFront: boolean;
};

/**
 * Whether the card shows the chevron that expands or collapses it. The collapsed card of a call
 * between two people has no chevron, because its other buttons expand the card.
 */
export function hasChevron({ state, hover, call, isInFront }: ChevronSituation): boolean {
  const isLarge = state === 'large';
  if (call && needsChevronForCampaign(call, hover)) return true;
  const mayChangeSize = isLarge || !call || hasManyParties(call);
  return (hover || isLarge) && isInFront && mayChangeSize;
}

/**
 * Whether the chevron opens the details of a campaign call. While the call is connected, another
 * button opens the details.
 */
function needsChevronForCampaign(call: WebphoneCall, hover: boolean): boolean {
  const { isCampaignCallPreview, isCampaignCallWrapUp } = WebphoneCampaignCallUtils;
  if (isCampaignCallPreview(call) || isCampaignCallWrapUp(call)) return true;
  return hover && call.direction === 'Outcamp' && !call.connectedDate;
}
