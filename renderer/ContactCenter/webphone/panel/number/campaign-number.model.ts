import { hasContactNumber } from '@core/utils/phone-utils.model';
import { isCampaignCall, isInternalCall } from '../../calls/call-rules.model';
import type { WebphoneCall } from '../../calls/webphone-call.model';

/**
 * Whether the number belongs to the party. A number that was stored without its country prefix also
 * matches.
 */
export const isNumberOf = (number: string, party: { number: string }): boolean =>
  hasContactNumber([{ phone: number }], party.number);

/**
 * Whether this is the number of a client whom a campaign has called. Only such numbers can be put
 * on the do-not-call list.
 */
export const isCampaignNumber = (call: WebphoneCall | null, number: string): boolean =>
  !!call?.startedParty &&
  isCampaignCall(call) &&
  !isInternalCall(call) &&
  isNumberOf(number, call.startedParty);
