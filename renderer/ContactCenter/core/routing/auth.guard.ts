import { Location } from '@angular/common';
import { inject } from '@angular/core';
import { RedirectCommand, Router, type CanActivateFn, type CanMatchFn } from '@angular/router';
import { NEVER } from 'rxjs';
import { AccessControlService } from '../access-control/access-control.service';
import { AuthService } from '../auth/auth.service';
import { isUnauthorized } from '../auth/unauthorized.model';
import { ConfigStateQuery } from '../config/config-state.query';
import { toLoggedError } from '../http/logged-error.model';
import { StorageService } from '../platform/storage.service';
import { IPC_PLATFORM, WINDOW, WINDOW_CONFIG } from '../platform/window';
import { HUBSPOT_CHAT_SETTINGS_KEY } from '../support-chat/hubspot-chat-settings';
import { findConsoleFrame, FRAMED_APPLICATION_EVENT } from './console-frame.model';
import { LoginRedirectService } from './login-redirect.service';

/**
 * After a login, stores the web token and removes it from the URL, so that the token doesn't stay
 * in the browser's history. Runs before the router loads the page's code, so that the configuration
 * can load at the same time.
 */
export const readAddress: CanMatchFn = () => {
  const { authQueryParam } = inject(WINDOW_CONFIG);
  const authService = inject(AuthService);
  const loginRedirectService = inject(LoginRedirectService);
  const router = inject(Router);

  const address = router.parseUrl(router.currentNavigation()?.extractedUrl.toString() ?? '');
  const { [authQueryParam]: webToken, ...otherQueryParams } = address.queryParams;
  const consoleFrame = findConsoleFrame(inject(WINDOW));
  if (consoleFrame) {
    if (webToken) {
      authService.updateWebToken(webToken);
      loginRedirectService.completeLogin();
    }
    consoleFrame.dispatchEvent(new Event(FRAMED_APPLICATION_EVENT));
    return NEVER; // The application outside the frame handles the event.
  }
  if (!webToken) {
    if (loginRedirectService.wasLogoutInterrupted()) {
      authService.forgetTokens();
      loginRedirectService.rememberLogout();
    }
    if (authService.canGetAccessToken()) authService.setLoaded();
    return true;
  }
  authService.updateWebToken(webToken);
  inject(StorageService).deleteItem(HUBSPOT_CHAT_SETTINGS_KEY, 'session');
  address.queryParams = otherQueryParams;
  address.fragment = null;
  const route = loginRedirectService.completeLogin() ?? address.toString();
  // Removes the token from the URL immediately. The router would only do this after loading the
  // page's code.
  inject(Location).replaceState(route);
  return new RedirectCommand(router.parseUrl(route), { replaceUrl: true });
};

/** Protects all pages. Only agents and supervisors may open them. */
export const AuthGuard: CanActivateFn = async (_, { url }) => {
  const { loginUrl, defaultUrl } = inject(WINDOW_CONFIG);
  const authService = inject(AuthService);
  const configStateQuery = inject(ConfigStateQuery);
  const accessControlService = inject(AccessControlService);
  const loginRedirectService = inject(LoginRedirectService);
  const ipcPlatform = inject(IPC_PLATFORM);

  if (!authService.canGetAccessToken()) {
    console.log('[AuthGuard.CanActivate]: Nobody is logged in');
    loginRedirectService.redirectToLogin(defaultUrl, url);
    return false;
  }
  try {
    await configStateQuery.getAccessControl();
    const mayEnter = ['contactcenter:agent', 'contactcenter:supervisor'].some((scope) =>
      accessControlService.isAllowed('view', scope),
    );
    if (mayEnter) {
      loginRedirectService.forgetFailedLogins();
      ipcPlatform?.init('app');
      return true;
    }
    return loginRedirectService.refuseAccess('[AuthGuard.CanActivateForbidden]:');
  } catch (error) {
    if (isUnauthorized(error)) {
      loginRedirectService.redirectToLogin(loginUrl, url);
      return false;
    }
    console.error('[AuthGuard.CanActivate]:', toLoggedError(error));
    loginRedirectService.redirectToLogin(defaultUrl, url);
    return false;
  }
};
