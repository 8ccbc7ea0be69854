/*
 * Holds the production settings as one constant. The optional groups for mock data are left out,
 * so readers of those groups get undefined here.
 */
import type { RendererEnvironment } from './environment.model';

export const rendererEnvironment: RendererEnvironment = {
  production: true,
  brand: 'Brevane',
  showUIComponentsPage: false,
  routingUseHash: true,
  promoSiteLink: 'www.brevane.example',
  privacyLink: 'https://www.brevane.example/privacy/',
  termsLink: 'https://www.brevane.example/terms/',
  microphoneLink: 'https://support.brevane.example/how-to-allow-access-to-my-microphone',
  hugeTenant: { agents: 50, updateDelayMs: 5000 },
};
