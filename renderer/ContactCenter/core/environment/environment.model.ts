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
  /** A tenant with at least `agents` users is large. Its live views are updated with a delay. */
  hugeTenant: { agents: number; updateDelayMs: number };
  /** Switches for invented data, which only development builds contain. */
  users?: {
    useMockStatuses: boolean;
    /** Lets the invented catalog change by itself. */
    useMockRealtimeMainStatuses: boolean;
    /** Lets invented users change their status by themselves. */
    useMockRealtimeActiveStatuses: boolean;
    /** How many invented users join those of the service. */
    addMockUsers: number;
  };
  powerDialer?: { useMocks: boolean };
  reports?: { useMocks: boolean };
};
