/** What the build fixes for the page. */
export type RendererEnvironment = {
  production: boolean;
  brand: string;
  showUIComponentsPage: boolean;
  routingUseHash: boolean;
  promoSiteLink: string;
  privacyLink: string;
  termsLink: string;
  microphoneLink: string;
  /** From `agents` users on a tenant is large, and its live views follow events with a delay. */
  hugeTenant: { agents: number; updateDelayMs: number };
};
