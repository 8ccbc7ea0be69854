import type { HandlerDetails } from 'electron';
import { BrowserConfigModule, convertHandlerUrl } from '../page-origin/browser-config.module';
import { openExternal } from '../windows/external-links';
import type { LoginData } from '../windows/main-window-routing.model';
import type { NavigationReport } from '../windows/window-extensions';
import { chooseLoginRoute } from './auth-window-routing.model';

export class AuthWindowNavigationService {
  static trackChangeRouting({ name, event }: NavigationReport): LoginData | null {
    const address = event.url;
    const route = chooseLoginRoute(address, BrowserConfigModule.getConfig());
    if (route === 'stay') return null;

    event.preventDefault();
    const tag = `[AuthWindowNavigationService.${name}]:`;
    if (route === 'logged-in') {
      console.log(tag, `Logged -> ${address.replace(/[?#].*/, '')}`);
      return { url: address };
    }
    console.log(tag, `It is not white url -> ${address}`);
    void openExternal(convertHandlerUrl(address), tag);
    return null;
  }

  /** Denies all new windows, because login pages don't need any. */
  static windowOpenHandler({ url }: HandlerDetails): { action: 'deny' } {
    console.log('[AuthWindowNavigationService.WindowOpenHandler]: Deny open window', url);
    return { action: 'deny' };
  }
}
