import type { WebphoneCallDirection } from '../../calls/call-message.model';

const callTypes: Record<WebphoneCallDirection, 'regular' | 'campaign'> = {
  Incoming: 'regular',
  Outgoing: 'regular',
  Outcamp: 'campaign',
};

export const WebphoneAnalyticsUtils = {
  mapCallType: (origin: WebphoneCallDirection) => callTypes[origin],
} as const;
