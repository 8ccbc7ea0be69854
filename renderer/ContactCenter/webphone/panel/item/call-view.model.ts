import { wasAnswered, WebphoneCampaignCallUtils } from '../../calls/call-rules.model';
import type { WebphoneCall } from '../../calls/webphone-call.model';

export type CallView = 'preview' | 'unknown' | 'wrap-up' | 'ringing' | 'progress';

const { isCampaignCallPreview, isCampaignCallWrapUp } = WebphoneCampaignCallUtils;

/** By the phase that the call is in. */
export function getCallView(call: WebphoneCall): CallView {
  if (isCampaignCallPreview(call)) {
    const mode = call.campaign?.mode;
    if (mode === 'Preview') return 'preview';
    return mode === 'Progressive' || mode === 'Predictive' ? 'ringing' : 'unknown';
  }
  if (isCampaignCallWrapUp(call)) return 'wrap-up';
  return wasAnswered(call) ? 'progress' : 'ringing';
}
