import { inject, Service } from '@angular/core';
import { AuthService } from '../auth/auth.service';
import { ConfigStateQuery } from '../config/config-state.query';
import { LocationService } from '../platform/location.service';
import { WINDOW, WINDOW_CONFIG } from '../platform/window';
import { WindowUnloadController } from '../platform/window-unload.controller';
import { HubspotChatSettings } from '../support-chat/hubspot-chat-settings';
import { singleFlight, sleep } from '../utils/async-utils.model';
import { LoginRedirectService } from './login-redirect.service';

const longestWaitMs = 1000;

/** Ends the session of the user, so that the next one in this browser has to log in. */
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

  /** Before the page is left, the user may be asked about unfinished work, and stay. */
  @singleFlight()
  async logOut(): Promise<void> {
    await Promise.race([this.authService.recognizeLogin(), sleep(longestWaitMs)]);
    const keepSession = this.windowUnloadController.registerUnload(() => {
      this.hubspotChatSettings.removeFromStorage();
      // Whoever has taken over this browser in another window goes on working there.
      if (!this.authService.isTakenOver()) this.authService.forgetTokens();
      this.loginRedirectService.rememberLogout(this.configStateQuery.getValue().profile?.userGuid);
    });
    // Emitted when the user stays.
    this.window.navigation?.addEventListener('navigateerror', keepSession, { once: true });
    this.locationService.goTo(this.config.loginUrl);
  }
}
