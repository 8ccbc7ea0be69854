import { HttpContext } from '@angular/common/http';
import { Service } from '@angular/core';
import type { TokenDetails, TokenRequest } from 'ably';
import { firstValueFrom } from 'rxjs';
import { REQUIRES_AUTH } from '../auth/requires-auth.model';
import { BaseApiService } from '../http/base-api.service';

/** Fetches what the realtime client proves itself with. */
@Service()
export class AblyConfigService extends BaseApiService {
  protected readonly serviceLogName = 'AblyConfigService';

  loadConfig(presenceIndex: string): Promise<TokenDetails | TokenRequest> {
    const context = new HttpContext().set(REQUIRES_AUTH, true);
    const request = (url: string) =>
      this.$http.get<TokenDetails | TokenRequest>(url, { context, params: { presenceIndex } });
    return firstValueFrom(
      this.withConfigEndpoints((endpoints) => endpoints.getAblyConfigUrl, request, 'loadConfig'),
    );
  }
}
