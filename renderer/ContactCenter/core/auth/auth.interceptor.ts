/*
 * Obtains a token for each attempt to send a protected request, and handles its refusal. A 401
 * response first flushes the refused token and then triggers the retry, which asks `AuthService`
 * again. Errors are logged after the retry, so a failed request is logged once.
 */
import type { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { inject, Injector, Service } from '@angular/core';
import { defer, of, retry, switchMap, tap, throwError, type Observable } from 'rxjs';
import { toLoggedError } from '../http/logged-error.model';
import { AuthService } from './auth.service';
import { REQUIRES_AUTH } from './requires-auth.model';
import { isUnauthorized } from './unauthorized.model';

/**
 * An emitted value makes `retry` start the next attempt, while an error ends it. A 403 response
 * therefore reaches the caller at once.
 */
const retryIfUnauthorized = (error: unknown): Observable<unknown> =>
  isUnauthorized(error) ? of('retry') : throwError(() => error);

function logError(error: unknown): void {
  const tag = isUnauthorized(error) ? '[AuthInterceptor]: Auth error' : '[AuthInterceptor]:';
  console.error(tag, toLoggedError(error));
}

/**
 * Adds the access token to requests with `REQUIRES_AUTH`. After a 401 response, repeats the request
 * once with a new token.
 */
@Service()
export class AuthInterceptor implements HttpInterceptor {
  private readonly injector = inject(Injector);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    if (!request.context.get(REQUIRES_AUTH)) return next.handle(request);
    // Injected lazily to avoid a circular dependency, because token requests use this HTTP client.
    const authService = this.injector.get(AuthService);
    const sendWithToken = (token: string) => {
      const headers = { Authorization: `Bearer ${token}` };
      // Names the refused token, so that a newer one stored in the meantime is kept.
      const flushRefusedToken = (error: unknown) => {
        if (isUnauthorized(error)) authService.flushAccessToken(token);
      };
      return next
        .handle(request.clone({ setHeaders: headers }))
        .pipe(tap({ error: flushRefusedToken }));
    };
    // `defer` calls `getAccessToken` again for the retry. A promise created once would deliver the
    // refused token a second time.
    return defer(() => authService.getAccessToken()).pipe(
      switchMap(sendWithToken),
      retry({ count: 1, delay: retryIfUnauthorized }),
      tap({ error: logError }),
    );
  }
}
