/*
 * Asks the backend whether the user's rights have changed since the page was last open, which
 * `AccessUpdatesListener` checks in `init`.
 */
import { Service } from '@angular/core';
import { RestApiService } from '../http/rest-api.service';
import { singleFlight } from '../utils/async-utils.model';

export type AuthState = { need_reload: boolean };

@Service()
export class AuthStateApiService extends RestApiService {
  protected readonly serviceLogName = 'AuthStateApiService';

  @singleFlight()
  getState(): Promise<AuthState> {
    return this.send('getState', 'GET', ['getAuthStateUrl']);
  }
}
