export const WebphoneAnalyticsUtils = {
  /** Returns how the supervised call began. Unknown origins count as regular. */
  mapCallType: (origin: string): 'regular' | 'campaign' =>
    origin === 'Outcamp' ? 'campaign' : 'regular',
} as const;
