import { DOCUMENT, inject, Service } from '@angular/core';
import { AuthService } from '@core/auth/auth.service';
import { joinUrl } from '@core/http/join-url.model';
import { IPC_PLATFORM, isDesktopPlatform, WINDOW_CONFIG } from '@core/platform/window';
import { navigateToUrl } from '@core/utils/navigate-to-url';

/**
 * Whether it is safe to send a token to this URL. HTTPS isn't required for services on this
 * computer, because they have no certificate that browsers trust.
 */
const isSafeForToken = ({ protocol, hostname }: URL): boolean =>
  protocol === 'https:' || hostname === 'localhost';

/**
 * Opens the classic web phone for managers in a customer's account, where this softphone doesn't
 * work.
 */
@Service()
export class ClassicWebphoneService {
  private readonly document = inject(DOCUMENT);
  private readonly authService = inject(AuthService);
  private readonly ipcPlatform = inject(IPC_PLATFORM);
  private readonly address = inject(WINDOW_CONFIG).integrationWebphoneUrl;

  async open(): Promise<void> {
    if (isDesktopPlatform(this.ipcPlatform)) {
      navigateToUrl(this.address); // The desktop host can open URLs, but can't submit forms
      return;
    }
    const target = URL.parse(joinUrl(this.address, 'Oauth', 'StartAdminAuth'));
    if (!target || !isSafeForToken(target)) {
      console.error('[ClassicWebphoneService.open]: The address is not safe for a token');
      return;
    }
    // Don't log the error, because it may contain a token.
    const accessToken = await this.authService.getAccessToken().catch(() => null);
    if (accessToken) this.postToken(target, accessToken);
  }

  private postToken(target: URL, accessToken: string): void {
    const form = this.document.createElement('form');
    form.method = 'post';
    form.action = target.href;
    form.target = '_blank';
    form.rel = 'noopener';
    form.hidden = true;
    const field = this.document.createElement('input');
    field.type = 'hidden';
    field.name = 'accessToken';
    field.value = accessToken;
    form.append(field);
    this.document.body.append(form);
    form.submit();
    form.remove();
  }
}
