import type { RendererEnvironment } from './environment.model';

/** Run `localStorage.useMocks = 'yes'` in the browser's console to use mock data. */
const useMocks = localStorage.getItem('useMocks') === 'yes';

// This file can't import the shared settings from environment.ts, because the build replaces
// environment.ts with this file.
export const rendererEnvironment: RendererEnvironment = {
  production: false,
  brand: 'Brevane',
  showUIComponentsPage: true,
  routingUseHash: true,
  promoSiteLink: 'www.brevane.example',
  privacyLink: 'https://www.brevane.example/privacy/',
  termsLink: 'https://www.brevane.example/terms/',
  microphoneLink: 'https://support.brevane.example/how-to-allow-access-to-my-microphone',
  hugeTenant: { agents: 50, updateDelayMs: 5000 },
  users: {
    useMockStatuses: false,
    useMockRealtimeMainStatuses: false,
    useMockRealtimeActiveStatuses: false,
    addMockUsers: useMocks ? 50 : 0,
  },
  powerDialer: { useMocks },
  reports: { useMocks },
};
