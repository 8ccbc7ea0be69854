import { inject, Service } from '@angular/core';
import { AuthService } from '../auth/auth.service';
import { ConfigStateQuery } from '../config/config-state.query';
import { LocationService } from '../platform/location.service';
import { WINDOW, WINDOW_CONFIG } from '../platform/window';
import { WindowUnloadController } from '../platform/window-unload.controller';
import { HubspotChatSettings } from '../support-chat/hubspot-chat-settings';
import { singleFlight, sleep } from '../utils/async-utils.model';
import { LoginRedirectService } from './login-redirect.service';

const maxIdentificationMs = 1000;

/** Ends the user's session, so that the next person at this computer has to log in. */
@Service()
export class LogoutService {
  private readonly window = inject(WINDOW);
  private readonly config = inject(WINDOW_CONFIG);
  private readonly authService = inject(AuthService);
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly hubspotChatSettings = inject(HubspotChatSettings);
  private readonly locationService = inject(LocationService);
  private readonly loginRedirectService = inject(LoginRedirectService);
  private readonly windowUnloadController = inject(WindowUnloadController);
  /** True while the login page is loading or the browser asks whether to leave this page. */
  private isLeaving = false;

  /**
   * Opens the login page. The session ends only when this page closes, because the user may decide
   * to stay and finish some work.
   */
  @singleFlight()
  async logOut(): Promise<void> {
    // Opening the login page again would cancel the first attempt, as if the user had stayed.
    if (this.isLeaving) return;
    const loginIdentified = this.authService.identifyCurrentLogin();
    await Promise.race([loginIdentified, sleep(maxIdentificationMs)]);
    const endSession = () => {
      this.hubspotChatSettings.removeFromStorage();
      // After another user's login in another window, the stored tokens belong to that user.
      if (!this.authService.hasOtherUserLoggedIn()) this.authService.forgetTokens();
      this.loginRedirectService.rememberLogout(this.configStateQuery.getValue().profile?.userGuid);
    };
    const cancelEndOfSession = this.windowUnloadController.registerUnload(endSession);
    const cancelLogout = this.authService.hasOtherUserLoggedIn() ? null : this.startLogout();
    const stayOnPage = () => {
      this.isLeaving = false;
      cancelEndOfSession();
      cancelLogout?.();
    };
    const userStaysEvent = 'navigateerror';
    const { navigation } = this.window;
    navigation?.addEventListener(userStaysEvent, stayOnPage, { once: true });
    this.isLeaving = !!navigation; // Other browsers don't report that the user stays.
    this.locationService.goTo(this.config.loginUrl);
  }

  /**
   * Records that the log-out has begun, but not while the browser asks whether to leave the page.
   * Otherwise, a window that is opened during this question would end the session, although the
   * user may decide to stay. The returned function cancels the log-out.
   */
  private startLogout(): () => void {
    let timer: number | undefined;
    const pauseDuringQuestion = ({ defaultPrevented: willBrowserAsk }: BeforeUnloadEvent) => {
      if (!willBrowserAsk) return;
      this.loginRedirectService.cancelLogout();
      // The browser runs no timers until the user has answered.
      timer = this.window.setTimeout(() => this.loginRedirectService.startLogout());
    };
    this.loginRedirectService.startLogout();
    this.window.addEventListener('beforeunload', pauseDuringQuestion, { once: true });
    return () => {
      this.window.clearTimeout(timer);
      this.window.removeEventListener('beforeunload', pauseDuringQuestion);
      this.loginRedirectService.cancelLogout();
    };
  }
}
