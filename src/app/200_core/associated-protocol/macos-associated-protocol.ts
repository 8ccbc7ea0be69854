/*
 * Makes the application the default client for the phone schemes. The result is true only if each
 * scheme was accepted, and an error is logged and gives false.
 */
import { app } from 'electron';
import { phoneSchemes } from './phone-link.model';

export class MacOSAssociatedProtocol {
  static register(): boolean {
    try {
      // Tries all schemes before checking the results, so one refusal doesn't skip the rest.
      const results = phoneSchemes.map((scheme) => app.setAsDefaultProtocolClient(scheme));
      const isRegistered = results.every((isSchemeRegistered) => isSchemeRegistered);
      console.log('[MacOSAssociatedProtocol]: Register as default handler:', isRegistered);
      return isRegistered;
    } catch (error) {
      console.error('[MacOSAssociatedProtocol]:', error);
      return false;
    }
  }
}
