import { hasContactNumber } from '@core/utils/phone-utils.model';
import { isCampaignCall, isInternalCall } from '../../calls/call-rules.model';
import type { WebphoneCall } from '../../calls/webphone-call.model';

/** Whether two numbers are one; the first may be stored without its country prefix. */
export const isNumberOf = (number: string, party: { number: string }): boolean =>
  hasContactNumber([{ phone: number }], party.number);

/** Whether a campaign has called that client: only then can the agent keep it from calling again. */
export const isCampaignNumber = (call: WebphoneCall | null, number: string): boolean =>
  !!call?.startedParty &&
  isCampaignCall(call) &&
  !isInternalCall(call) &&
  isNumberOf(number, call.startedParty);
