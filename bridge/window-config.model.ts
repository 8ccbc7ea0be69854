/** A hint about a new feature, shown for a few days. */
export type FeatureHint = {
  featureId: string;
  dateStart: string;
  durationInDays: number;
  title: string;
  text: string;
};

/**
 * The deployment's configuration, which `app.config` assigns to `window.config`. The host and the
 * page read it.
 */
export type WindowConfig = {
  authUrl: string;
  /** The URL of the web console's login form. Opening this URL also ends the console's session. */
  loginUrl: string;
  /** The query parameter that contains the web token after a login. */
  authQueryParam: string;
  accessTokenName: string;
  refreshTokenName: string;
  webTokenName: string;
  refreshTokenExpirationDays: number;
  defaultUrl: string;
  configUrl: string;
  /** The URL under which the web console serves this application. */
  appUrl: string;
  webuiBaseUrl: string;
  language: string;
  enableRealtimeErrorCheck: string;
  endpoints: { tokenAuthUrl: string };
  inlineManual?: { playerId: string; topics: { referAFriend: string } };
  integrationWebphoneUrl: string;
  interactionsPeriodSizeInDays: number;
  unansweredInteractionsPeriodSizeInDays: number;
  outboundCampaignsLaunchDate: string;
  article911Url: string;
  onboardings?: FeatureHint[];
  features: Readonly<Record<string, unknown>>;
  /** Set only if the realtime service doesn't run at its default address. */
  realtimeOptions?: { endpoint: string; port: number; tls: boolean };
};
