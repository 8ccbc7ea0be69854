/** The host names under which the application reaches the service and its partners. */
const hosts = [
  'my.brevane.example',
  'api.brevane.example',
  'support.brevane.example',
  // The realtime service, its fallback hosts and the host of its connection check.
  '*.ably.net',
  '*.ably.io',
  '*.ably-realtime.com',
  // Analytics, support chat and walkthroughs.
  '*.mixpanel.com',
  '*.mxpnl.com',
  '*.hs-scripts.com',
  '*.hs-analytics.net',
  '*.hs-banner.com',
  '*.hsadspixel.net',
  '*.hubspot.com',
  '*.usemessages.com',
  '*.inlinemanual.com',
  'inlinemanual.com',
];

/** Chromium switches that map the service's host names to this cloud and block all other hosts. */
export function createBrowserSwitches(securePort: number, publicKeyHash: string): string[] {
  const rules = [
    ...hosts.map((host) => `MAP ${host} 127.0.0.1:${securePort}`),
    'MAP * ~NOTFOUND',
    'EXCLUDE localhost',
    'EXCLUDE 127.0.0.1',
  ];
  return [
    `--host-resolver-rules=${rules.join(', ')}`,
    `--ignore-certificate-errors-spki-list=${publicKeyHash}`,
    '--disable-features=LocalNetworkAccessChecks',
    '--allow-loopback-in-peer-connection', // Both ends of a call are on this machine.
  ];
}

/**
 * Chromium switches that simulate a microphone and speakers, let pages use them without asking, and
 * allow WebRTC connections within this machine.
 */
export const simulatedDevices = [
  '--use-fake-ui-for-media-stream',
  '--use-fake-device-for-media-stream',
  '--allow-loopback-in-peer-connection',
];

/** Chromium switches for pages that are served on localhost. They block all other hosts. */
export const localPageSwitches = [
  '--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE localhost, EXCLUDE 127.0.0.1',
  ...simulatedDevices,
];
