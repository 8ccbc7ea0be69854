export const WebphoneAnalyticsUtils = {
  /** Returns the type of the supervised call. Unknown origins count as regular. */
  mapCallType: (origin: string): 'regular' | 'campaign' =>
    origin === 'Outcamp' ? 'campaign' : 'regular',
} as const;
