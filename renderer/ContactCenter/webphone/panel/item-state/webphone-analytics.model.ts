export const WebphoneAnalyticsUtils = {
  /** How the supervised call began; what this version does not know counts as regular. */
  mapCallType: (origin: string): 'regular' | 'campaign' =>
    origin === 'Outcamp' ? 'campaign' : 'regular',
} as const;
