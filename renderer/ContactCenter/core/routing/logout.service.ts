import { inject, Service } from '@angular/core';
import { AuthService } from '../auth/auth.service';
import { LocationService } from '../platform/location.service';
import { WINDOW, WINDOW_CONFIG } from '../platform/window';
import { WindowUnloadController } from '../platform/window-unload.controller';
import { HubspotChatSettings } from '../support-chat/hubspot-chat-settings';
import { LoginRedirectService } from './login-redirect.service';

/** Ends the session of the user, so that the next one in this browser has to log in. */
@Service()
export class LogoutService {
  private readonly window = inject(WINDOW);
  private readonly config = inject(WINDOW_CONFIG);
  private readonly authService = inject(AuthService);
  private readonly hubspotChatSettings = inject(HubspotChatSettings);
  private readonly locationService = inject(LocationService);
  private readonly loginRedirectService = inject(LoginRedirectService);
  private readonly windowUnloadController = inject(WindowUnloadController);

  /** Before the page is left, the user may be asked about unfinished work, and stay. */
  logOut(): void {
    const keepSession = this.windowUnloadController.registerUnload(() => {
      this.hubspotChatSettings.removeFromStorage();
      // Whoever has taken over this browser in another window goes on working there.
      if (this.authService.isTakenOver()) return;
      this.authService.forgetTokens();
      this.loginRedirectService.rememberLogout();
    });
    // Emitted when the user stays.
    this.window.navigation?.addEventListener('navigateerror', keepSession, { once: true });
    this.locationService.goTo(this.config.loginUrl);
  }
}
