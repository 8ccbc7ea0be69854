import { DOCUMENT, inject, Service } from '@angular/core';
import { AuthService } from '@core/auth/auth.service';
import { joinUrl } from '@core/http/join-url.model';
import { IPC_PLATFORM, isDesktopPlatform, WINDOW_CONFIG } from '@core/platform/window';
import { navigateToUrl } from '@core/utils/navigate-to-url';

/** A local service on this computer has no certificate that browsers know. */
const isPrivate = ({ protocol, hostname }: URL): boolean =>
  protocol === 'https:' || hostname === 'localhost';

/** Hands a manager over to the web phone that works in a customer's account. */
@Service()
export class ClassicWebphoneService {
  private readonly document = inject(DOCUMENT);
  private readonly authService = inject(AuthService);
  private readonly ipcPlatform = inject(IPC_PLATFORM);
  private readonly address = inject(WINDOW_CONFIG).integrationWebphoneUrl;

  async open(): Promise<void> {
    if (isDesktopPlatform(this.ipcPlatform)) {
      navigateToUrl(this.address); // the host passes on addresses, but no forms
      return;
    }
    const target = URL.parse(joinUrl(this.address, 'Oauth', 'StartAdminAuth'));
    if (!target || !isPrivate(target)) {
      console.error('[ClassicWebphoneService.open]: The address is not safe for a token');
      return;
    }
    // Without a token there is nobody to hand over. The error may carry one, so it is not logged.
    const accessToken = await this.authService.getAccessToken().catch(() => null);
    if (accessToken) this.post(target, accessToken);
  }

  private post(target: URL, accessToken: string): void {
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
