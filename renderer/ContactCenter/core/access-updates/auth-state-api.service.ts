import { HttpContext } from '@angular/common/http';
import { Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { REQUIRES_AUTH } from '../auth/requires-auth.model';
import { BaseApiService } from '../http/base-api.service';
import { singleFlight } from '../utils/async-utils.model';

export type AuthState = { need_reload: boolean };

const authorized = { context: new HttpContext().set(REQUIRES_AUTH, true) };

@Service()
export class AuthStateApiService extends BaseApiService {
  protected readonly serviceLogName = 'AuthStateApiService';

  @singleFlight()
  getState(): Promise<AuthState> {
    const request = (url: string) => this.$http.get<AuthState>(url, authorized);
    return firstValueFrom(
      this.withConfigEndpoints((endpoints) => endpoints.getAuthStateUrl, request, 'getState'),
    );
  }
}
