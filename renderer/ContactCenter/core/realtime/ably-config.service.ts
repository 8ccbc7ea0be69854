import { Service } from '@angular/core';
import type { TokenDetails, TokenRequest } from 'ably';
import { RestApiService } from '../http/rest-api.service';

/** Requests the tokens that the Ably client needs to connect. */
@Service()
export class AblyConfigService extends RestApiService {
  protected readonly serviceLogName = 'AblyConfigService';

  loadConfig(presenceIndex: string): Promise<TokenDetails | TokenRequest> {
    return this.send('loadConfig', 'GET', ['getAblyConfigUrl'], { params: { presenceIndex } });
  }
}
