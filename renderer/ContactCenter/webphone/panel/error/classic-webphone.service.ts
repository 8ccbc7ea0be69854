import { DOCUMENT, inject, Service } from '@angular/core';
import { AuthService } from '@core/auth/auth.service';
import { joinUrl } from '@core/http/join-url.model';
import { IPC_PLATFORM, isDesktopPlatform, WINDOW_CONFIG } from '@core/platform/window';
import { navigateToUrl } from '@core/utils/navigate-to-url';

/**
 * Whether a token can be sent to the address. Services on this computer have no
 * certificate that browsers trust.
 */
const isSafeForToken = ({ protocol, hostname }: URL): boolean =>
  protocol === 'https:' || hostname === 'localhost';

/** Opens the classic web phone for managers, because this softphone doesn't work in a customer's account. */
@Service()
export class ClassicWebphoneService {
  private readonly document = inject(DOCUMENT);
  private readonly authService = inject(AuthService);
  private readonly ipcPlatform = inject(IPC_PLATFORM);
  private readonly address = inject(WINDOW_CONFIG).integrationWebphoneUrl;

  async open(): Promise<void> {
    if (isDesktopPlatform(this.ipcPlatform)) {
      navigateToUrl(this.address); // The desktop host opens addresses, but doesn't submit forms
      return;
    }
    const target = URL.parse(joinUrl(this.address, 'Oauth', 'StartAdminAuth'));
    if (!target || !isSafeForToken(target)) {
      console.error('[ClassicWebphoneService.open]: The address is not safe for a token');
      return;
    }
    // The error is not logged, because it may contain a token.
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
