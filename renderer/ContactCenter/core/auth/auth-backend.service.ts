/*
 * Exchanges a web token or a refresh token for an access token, and requests a new web token if a
 * URL for it is configured. Both exchanges go through `requestTokens`, which keeps the promise of
 * each running request in a map. Tokens aren't stored here, and errors are left to the callers.
 */
import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { firstValueFrom, timeout } from 'rxjs';
import { singleFlight } from '../utils/async-utils.model';
import { AUTH_CONFIG } from './auth-config';
import { SessionEndedError } from './session-ended.model';

export type AccessTokenResponse = {
  access_token: string;
  refresh_token: string;
  /** The lifetime of the access token, in seconds. */
  expires_in: number;
};

export type WebTokenResponse = {
  webtoken: string;
  tenantIdx: number;
  tenantId: string;
  /** An integer, sent as a string. */
  expirationInMinutes: string;
};

/** Without a timeout, a lost response would block all later requests, which need the same token. */
const responseTimeoutMs = 30_000;

/**
 * Extends `SessionEndedError`, so that `AuthService` emits `sessionEnded$` when this error reaches
 * it.
 */
export class WebTokenUrlMissingError extends SessionEndedError {
  constructor() {
    super("WebTokenUrl isn't found");
  }
}

/** Requests tokens. While a request is in flight, identical requests share its response. */
@Service()
export class AuthBackendService {
  private readonly httpClient = inject(HttpClient);
  private readonly router = inject(Router);
  private readonly config = inject(AUTH_CONFIG);
  private readonly pendingRequests = new Map<string, Promise<AccessTokenResponse>>();

  loadAccessToken(webToken: string): Promise<AccessTokenResponse> {
    return this.requestTokens({ grant_type: 'web_token' }, webToken);
  }

  refreshAccessToken(refreshToken: string): Promise<AccessTokenResponse> {
    return this.requestTokens({ grant_type: 'refresh_token', refresh_token: refreshToken });
  }

  @singleFlight()
  async loadWebToken(): Promise<WebTokenResponse> {
    const { WebTokenUrl } = this.config;
    if (!WebTokenUrl) throw new WebTokenUrlMissingError();
    // For the route '/calls?a=1' this is 'a=1', which is passed on to the token URL. Without a
    // question mark it is undefined, and the URL stays as it is.
    const query = this.router.url.split('?')[1];
    const url = query === undefined ? WebTokenUrl : `${WebTokenUrl}?${query}`;
    const response = await firstValueFrom(
      this.httpClient.post<WebTokenResponse | null>(url, null).pipe(timeout(responseTimeoutMs)),
    );
    if (!response?.webtoken) throw new Error('Web token not received');
    if (!response.tenantIdx) throw new Error('Tenant idx not received');
    return response;
  }

  private requestTokens(
    fields: Record<string, string>,
    webToken = '',
  ): Promise<AccessTokenResponse> {
    // Encodes special characters. An unencoded "&" in a refresh token would start a new form
    // field.
    const body = new URLSearchParams(fields).toString();
    // The body is the same for all web tokens, so the key needs the token too. Otherwise two
    // logins could share one response.
    const requestKey = `${body} ${webToken}`;
    const pendingRequest = this.pendingRequests.get(requestKey);
    if (pendingRequest) return pendingRequest;

    const headers = {
      'Content-Type': 'application/x-www-form-urlencoded',
      'x-api-webtoken': webToken,
    };
    // The entry is removed after a failure or a timeout as well, so that the next call sends a new
    // request.
    const request = firstValueFrom(
      this.httpClient
        .post<AccessTokenResponse>(this.config.AccessTokenUrl, body, { headers })
        .pipe(timeout(responseTimeoutMs)),
    ).finally(() => this.pendingRequests.delete(requestKey));
    this.pendingRequests.set(requestKey, request);
    return request;
  }
}
