import { Subject } from 'rxjs';
import { MacOSAssociatedProtocol } from './macos-associated-protocol';
import { phoneSchemes, readPhoneLink } from './phone-link.model';
import { WindowsAssociatedProtocol } from './windows-associated-protocol';

/**
 * Handles phone links, such as "tel:" links, that the operating system passes to the application.
 */
export class AssociatedProtocol {
  private static readonly _number$ = new Subject<string>();
  static readonly number$ = this._number$.asObservable();

  static async register(): Promise<boolean> {
    if (process.platform === 'win32') return WindowsAssociatedProtocol.register();
    return process.platform === 'darwin' && MacOSAssociatedProtocol.register();
  }

  static unregister(): boolean {
    return process.platform === 'win32' && WindowsAssociatedProtocol.unregister();
  }

  /**
   * Emits the phone number of the link. Returns false if the scheme is unknown or there is no
   * number.
   */
  static handler(address: URL): boolean {
    const scheme = address.protocol.slice(0, -1);
    const isPhoneScheme = phoneSchemes.some((phoneScheme) => phoneScheme === scheme);
    if (!isPhoneScheme) {
      console.warn('[AssociatedProtocol.Handler]: Unknown protocol', scheme);
      return false;
    }
    const number = readPhoneLink(address);
    if (number === '') return false;
    this._number$.next(number);
    return true;
  }
}
