import { HttpContext } from '@angular/common/http';
import { REQUIRES_AUTH } from '@core/auth/requires-auth.model';
import type { Endpoints } from '@core/config/config-document.model';
import { firstValueFrom, type Observable } from 'rxjs';
import { BaseApiService } from './base-api.service';
import { joinUrl } from './join-url.model';

/** An endpoint's key, and the segments of the path below its address. */
export type RestAddress = [endpoint: keyof Endpoints, ...path: string[]];

type RestOptions = {
  body?: unknown;
  params?: Record<string, string | number | boolean>;
  headers?: Record<string, string>;
};

/** Options of a request that goes out with the user's access token. */
export const authorized = { context: new HttpContext().set(REQUIRES_AUTH, true) };

/** Sends authorized requests that are answered once. */
export abstract class RestApiService extends BaseApiService {
  /** `name` is the operation's, for the message that its endpoint is missing. */
  protected send<Answer>(
    name: string,
    method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE',
    address: RestAddress,
    options: RestOptions = {},
  ): Promise<Answer> {
    return this.sendTo(name, address, (url) =>
      this.$http.request<Answer>(method, url, { ...authorized, ...options }),
    );
  }

  /** For answers that are no JSON, or whose headers count. */
  protected sendTo<Answer>(
    name: string,
    address: RestAddress,
    request: (url: string) => Observable<Answer>,
  ): Promise<Answer> {
    return firstValueFrom(this.open(name, address, request));
  }

  /** Sends the request when somebody subscribes, and aborts it when they leave. */
  protected open<Answer>(
    name: string,
    [endpoint, ...path]: RestAddress,
    request: (url: string) => Observable<Answer>,
  ): Observable<Answer> {
    const toUrl = ({ [endpoint]: base }: Endpoints) => base && joinUrl(base, ...path);
    return this.withConfigEndpoints(toUrl, request, name);
  }
}
