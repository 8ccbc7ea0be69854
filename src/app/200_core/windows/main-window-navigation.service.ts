import type { HandlerDetails, WebContents } from 'electron';
import { environment } from '../../environment';
import { removeAuthData } from '../login/remove-auth-data';
import { BrowserConfigModule, convertHandlerUrl } from '../page-origin/browser-config.module';
import { openExternal } from './external-links';
import { chooseMainRoute, createMainWhiteList } from './main-window-routing.model';
import type { NavigationReport } from './window-extensions';

const { protocol, domain, internalOrigin } = environment.application;
const whiteList = createMainWhiteList(protocol, domain);

export class MainWindowNavigationService {
  /**
   * Handles a navigation of the main window. Returns the URL for the login window if the user has
   * to log in.
   */
  static async trackChangeRouting(
    { name, event }: NavigationReport,
    contents: WebContents,
  ): Promise<string | null> {
    const config = BrowserConfigModule.getConfig();
    const address = event.url;
    const route = chooseMainRoute(address, config, whiteList);
    if (route === 'stay') return null;

    // Electron doesn't wait for promises, so cancel the navigation before the first `await`.
    event.preventDefault();
    const tag = `[MainWindowNavigationService.${name}]:`;
    if (route === 'login') {
      console.log(tag, `Authorization required: from ${contents.getURL()} to ${address}`);
      return address;
    }
    if (route === 'logout') {
      console.log(tag, `Log out: ${address}`);
      // If deleting the tokens fails, the next login replaces them anyway.
      await removeAuthData(config, contents).catch((error: unknown) => console.error(tag, error));
      return address;
    }
    console.log(tag, `It is not a white url -> ${address}`);
    void openExternal(convertHandlerUrl(address), `[MainWindowLinkOpenService.${name}]:`);
    return null;
  }

  /**
   * Opens a page of the web console in the user's browser, because the application doesn't have
   * that page.
   */
  static navigationDeclined(path: string): void {
    const target = convertHandlerUrl(`${internalOrigin}${path}`);
    console.log('[MainWindowNavigationService.NavigationDeclined]:', target);
    void openExternal(target, '[MainWindowLinkOpenService.NavigationDeclined]:');
  }

  static windowOpenHandler({ url }: HandlerDetails): { action: 'deny' } {
    const tag = '[MainWindowLinkOpenService.WindowOpenHandler]:';
    console.log(tag, 'Deny open window', url);
    void openExternal(convertHandlerUrl(url), tag);
    return { action: 'deny' };
  }
}
