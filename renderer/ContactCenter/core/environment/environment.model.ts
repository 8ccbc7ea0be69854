/** Settings that differ between the builds of the page. */
export type RendererEnvironment = {
  production: boolean;
  brand: string;
  showUIComponentsPage: boolean;
  routingUseHash: boolean;
  promoSiteLink: string;
  privacyLink: string;
  termsLink: string;
  microphoneLink: string;
  /**
   * A tenant with at least `agents` users is large. `updateDelayMs` is the time between two updates
   * of its conversations, and of long lists of live calls in any tenant.
   */
  hugeTenant: { agents: number; updateDelayMs: number };
  /** Settings for mock data, which only development builds contain. */
  users?: {
    useMockStatuses: boolean;
    /** Whether the mock catalog of statuses changes from time to time. */
    useMockRealtimeMainStatuses: boolean;
    /** Whether mock users change their status from time to time. */
    useMockRealtimeActiveStatuses: boolean;
    /** The number of mock users to add to the real users. */
    addMockUsers: number;
  };
  powerDialer?: { useMocks: boolean };
  reports?: { useMocks: boolean };
};
