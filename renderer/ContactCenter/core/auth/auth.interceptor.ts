import type { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { inject, Injector, Service } from '@angular/core';
import { defer, retry, switchMap, tap, throwError, type Observable } from 'rxjs';
import { toLoggedError } from '../http/logged-error.model';
import { AuthService } from './auth.service';
import { REQUIRES_AUTH } from './requires-auth.model';
import { isUnauthorized } from './unauthorized.model';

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
    const send = (token: string) =>
      next.handle(request.clone({ setHeaders: { Authorization: `Bearer ${token}` } })).pipe(
        tap({
          error: (error) => {
            if (isUnauthorized(error)) authService.flushAccessToken(token);
          },
        }),
      );
    return defer(() => authService.getAccessToken()).pipe(
      switchMap(send),
      retry({
        count: 1,
        delay: (error) => (isUnauthorized(error) ? [true] : throwError(() => error)),
      }),
      tap({
        error: (error) => {
          const tag = isUnauthorized(error)
            ? '[AuthInterceptor]: Auth error'
            : '[AuthInterceptor]:';
          console.error(tag, toLoggedError(error));
        },
      }),
    );
  }
}
