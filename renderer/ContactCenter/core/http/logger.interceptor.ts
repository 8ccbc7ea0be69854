/*
 * Writes the address of each intercepted request to the host's console, with secrets masked, and
 * then passes the request on. The redactor is built once, from the configured name of the
 * authentication parameter.
 */
import type { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { secretsRedactor } from '@bridge/redact-secrets.model';
import type { Observable } from 'rxjs';
import { IPC_PLATFORM, WINDOW_CONFIG } from '../platform/window';

/** Logs the URL of every request, but only in the desktop application. */
@Service()
export class LoggerInterceptor implements HttpInterceptor {
  private readonly ipcPlatform = inject(IPC_PLATFORM);
  private readonly redactSecrets = secretsRedactor(inject(WINDOW_CONFIG).authQueryParam);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    // The masked address is a separate string, so the request that is forwarded below keeps its
    // real parameters.
    const address = this.redactSecrets(request.urlWithParams);
    this.ipcPlatform?.console.log('[LoggerInterceptor]: Request:', address);
    return next.handle(request);
  }
}
