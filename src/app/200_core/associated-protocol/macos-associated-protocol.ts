import { app } from 'electron';
import { phoneSchemes } from './phone-link.model';

export class MacOSAssociatedProtocol {
  static register(): boolean {
    try {
      const answers = phoneSchemes.map((scheme) => app.setAsDefaultProtocolClient(scheme));
      const isRegistered = answers.every((answer) => answer);
      console.log('[MacOSAssociatedProtocol]: Register as default handler:', isRegistered);
      return isRegistered;
    } catch (error) {
      console.error('[MacOSAssociatedProtocol]:', error);
      return false;
    }
  }
}
