import { HttpContext } from '@angular/common/http';
import { REQUIRES_AUTH } from '@core/auth/requires-auth.model';
import type { Endpoints } from '@core/config/config-document.model';
import { firstValueFrom, type Observable } from 'rxjs';
import { BaseApiService } from './base-api.service';
import { joinUrl } from './join-url.model';

/** The key of an endpoint, and the path segments to append to its URL. */
export type RestAddress = [endpoint: keyof Endpoints, ...path: string[]];

type RestOptions = {
  body?: unknown;
  /** An array is sent as one parameter per value. */
  params?: Record<string, string | number | boolean | readonly string[]>;
  headers?: Record<string, string>;
  /** Whether the browser completes the request even if the page is closed. */
  keepalive?: boolean;
};

/** Request options that add the user's access token. */
export const authorized = { context: new HttpContext().set(REQUIRES_AUTH, true) };

/** The base class of API services that send authorised requests with a single response. */
export abstract class RestApiService extends BaseApiService {
  /** `name` identifies the operation in the error that is thrown if the endpoint is missing. */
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

  /**
   * Works like `send`, but `request` can use other options, for example because the response isn't
   * JSON.
   */
  protected sendTo<Answer>(
    name: string,
    address: RestAddress,
    request: (url: string) => Observable<Answer>,
  ): Promise<Answer> {
    return firstValueFrom(this.createRequest(name, address, request));
  }

  /** Subscribing to the returned stream sends the request. Unsubscribing aborts the request. */
  protected createRequest<Answer>(
    name: string,
    [endpointKey, ...path]: RestAddress,
    request: (url: string) => Observable<Answer>,
  ): Observable<Answer> {
    const selectUrl = (endpoints: Endpoints) => {
      const baseUrl = endpoints[endpointKey];
      return baseUrl && joinUrl(baseUrl, ...path);
    };
    return this.withConfigEndpoints(selectUrl, request, name);
  }
}
