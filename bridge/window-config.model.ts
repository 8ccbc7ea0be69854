/** A hint that presents a new feature for some days. */
export type FeatureHint = {
  featureId: string;
  dateStart: string;
  durationInDays: number;
  title: string;
  text: string;
};

/**
 * The configuration of the deployment, as `app.config` assigns it to `window.config`. The host and
 * the page read it.
 */
export type WindowConfig = {
  authUrl: string;
  /** The login form of the web console. Opening it also ends the console's session. */
  loginUrl: string;
  /** The query parameter with the web token after a login. */
  authQueryParam: string;
  accessTokenName: string;
  refreshTokenName: string;
  webTokenName: string;
  refreshTokenExpirationDays: number;
  defaultUrl: string;
  configUrl: string;
  /** The address of this page in the web console. */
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
  /** The address of the realtime service, if it is not the default one. */
  realtimeOptions?: { endpoint: string; port: number; tls: boolean };
};
