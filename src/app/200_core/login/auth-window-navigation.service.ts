import type { HandlerDetails } from 'electron';
import { BrowserConfigModule, convertHandlerUrl } from '../page-origin/browser-config.module';
import { openExternal } from '../windows/external-links';
import type { NavigationReport } from '../windows/window-extensions';
import { chooseLoginRoute, type LoginExit } from './auth-window-routing.model';

export class AuthWindowNavigationService {
  /**
   * Cancels a navigation that would leave the login pages, and returns its URL and the reason.
   * Returns null for all other navigations.
   */
  static trackChangeRouting({ name, event }: NavigationReport): LoginExit | null {
    const address = event.url;
    const route = chooseLoginRoute(address, BrowserConfigModule.getConfig());
    if (route === 'stay') return null;

    event.preventDefault();
    const tag = `[AuthWindowNavigationService.${name}]:`;
    if (route === 'logged-in') {
      console.log(tag, `Logged -> ${address.replace(/[?#].*/, '')}`);
    } else {
      console.log(tag, `It is not white url -> ${address}`);
    }
    return { route, url: address };
  }

  static openInBrowser(address: string): void {
    void openExternal(convertHandlerUrl(address), '[AuthWindowNavigationService.OpenInBrowser]:');
  }

  /** Denies all new windows, because login pages don't need any. */
  static windowOpenHandler({ url }: HandlerDetails): { action: 'deny' } {
    console.log('[AuthWindowNavigationService.WindowOpenHandler]: Deny open window', url);
    return { action: 'deny' };
  }
}
