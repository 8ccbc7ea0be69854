/** A hint that presents a new feature for some days. */
export type FeatureHint = {
  featureId: string;
  dateStart: string;
  durationInDays: number;
  title: string;
  text: string;
};

/** What `app.config` assigns to `window.config`: made for each deployment, read by host and page. */
export type WindowConfig = {
  authUrl: string;
  /** Ends the console's session and shows its login form; going there logs out. */
  loginUrl: string;
  /** Query parameter that carries the web token after a login. */
  authQueryParam: string;
  accessTokenName: string;
  refreshTokenName: string;
  webTokenName: string;
  refreshTokenExpirationDays: number;
  defaultUrl: string;
  configUrl: string;
  /** This same page as the web console serves it. */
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
  /** Where the realtime service is to be reached when not at its usual address. */
  realtimeOptions?: { endpoint: string; port: number; tls: boolean };
};
