import type { RendererEnvironment } from './environment.model';

/** `localStorage.useMocks = 'yes'` in the console puts invented data in place of the service. */
const useMocks = localStorage.getItem('useMocks') === 'yes';

// The build replaces environment.ts with this file, so it can't import that one.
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
