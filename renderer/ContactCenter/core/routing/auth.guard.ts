import { HttpErrorResponse } from '@angular/common/http';
import { inject } from '@angular/core';
import { RedirectCommand, Router, type CanActivateFn, type CanMatchFn } from '@angular/router';
import { AccessControlService } from '../access-control/access-control.service';
import { AuthService } from '../auth/auth.service';
import { ConfigStateQuery } from '../config/config-state.query';
import { toLoggedError } from '../http/logged-error.model';
import { StorageService } from '../platform/storage.service';
import { IPC_PLATFORM, WINDOW_CONFIG } from '../platform/window';
import { HUBSPOT_CHAT_SETTINGS_KEY } from '../support-chat/hubspot-chat-settings';
import { LoginRedirectService } from './login-redirect.service';

/**
 * Lets the configuration load beside the code of the page, which otherwise comes first. An address
 * with a web token is left to the root guard.
 */
export const startConfiguration: CanMatchFn = () => {
  const { authQueryParam } = inject(WINDOW_CONFIG);
  const authService = inject(AuthService);
  const address = inject(Router).currentNavigation()?.extractedUrl;
  const isRead = !!address && !address.queryParamMap.has(authQueryParam);
  if (isRead && authService.hasTokens()) authService.setLoaded();
  return true;
};

/** The root guard. It removes the web token from the address, and admits agents and supervisors. */
export const AuthGuard: CanActivateFn = async (_route, { url }) => {
  const { authQueryParam, loginUrl, defaultUrl } = inject(WINDOW_CONFIG);
  const authService = inject(AuthService);
  const configStateQuery = inject(ConfigStateQuery);
  const accessControlService = inject(AccessControlService);
  const loginRedirectService = inject(LoginRedirectService);
  const ipcPlatform = inject(IPC_PLATFORM);
  const storageService = inject(StorageService);

  const address = inject(Router).parseUrl(url);
  const { [authQueryParam]: webToken, ...queryParams } = address.queryParams;
  if (webToken) {
    authService.updateWebToken(webToken);
    loginRedirectService.isAfterLogin = true;
    storageService.deleteItem(HUBSPOT_CHAT_SETTINGS_KEY, 'session');
    address.queryParams = queryParams;
    address.fragment = null;
    // The web token must not stay in the browser's history.
    return new RedirectCommand(address, { replaceUrl: true });
  }

  if (!authService.hasTokens()) {
    // `setLoaded` is not called, so that nothing requests the configuration before the page is left.
    console.log('[AuthGuard.CanActivate]: Nobody is logged in');
    void loginRedirectService.leaveFor(defaultUrl);
    return false;
  }
  authService.setLoaded();
  try {
    await configStateQuery.getAccessControl();
    const mayEnter = ['contactcenter:agent', 'contactcenter:supervisor'].some((scope) =>
      accessControlService.isAllowed('view', scope),
    );
    if (mayEnter) {
      loginRedirectService.forgetFailures();
      ipcPlatform?.init('app');
      return true;
    }
    return loginRedirectService.refuse('[AuthGuard.CanActivateForbidden]:');
  } catch (error) {
    if (error instanceof HttpErrorResponse && error.status === 401) {
      void loginRedirectService.leaveFor(loginUrl);
      return false;
    }
    console.error('[AuthGuard.CanActivate]:', toLoggedError(error));
  }
  void loginRedirectService.leaveFor(defaultUrl);
  return false;
};
