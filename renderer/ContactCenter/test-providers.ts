/*
 * Gives the tests a fixed window configuration through the `WINDOW_CONFIG` token, so that code
 * which injects it works without the real page around it.
 */
import type { Provider } from '@angular/core';
import type { WindowConfig } from '@bridge/window-config.model';
import { WINDOW_CONFIG } from '@core/platform/window';

/**
 * The `.test` domain is reserved, so a request that isn't mocked can't reach a public server. The
 * explicit type makes a new required setting fail to compile until it is added here.
 */
const config: WindowConfig = {
  authUrl: 'https://backend.test/auth',
  loginUrl: 'https://console.test/Panel/Login/Redirect',
  authQueryParam: 'webtoken',
  accessTokenName: 'access-token',
  refreshTokenName: 'refresh-token',
  webTokenName: 'web-token',
  refreshTokenExpirationDays: 30,
  defaultUrl: 'https://console.test/Panel',
  configUrl: 'https://backend.test/config',
  appUrl: 'https://console.test/ContactCenter',
  webuiBaseUrl: 'https://console.test/Panel',
  language: 'en',
  enableRealtimeErrorCheck: 'true',
  endpoints: { tokenAuthUrl: 'https://backend.test/auth/token' },
  integrationWebphoneUrl: 'https://backend.test/webphone',
  interactionsPeriodSizeInDays: 7,
  unansweredInteractionsPeriodSizeInDays: 14,
  outboundCampaignsLaunchDate: '2024-02-22T10:00:00.000Z',
  article911Url: 'https://support.test/emergency-911-address',
  features: {},
};

/** Used by all tests of the page, because they don't load `app.config`. */
export default [{ provide: WINDOW_CONFIG, useValue: config }] satisfies Provider[];
