import { HttpClient, HttpContext } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { firstValueFrom, timeout } from 'rxjs';
import { REQUIRES_AUTH } from '../auth/requires-auth.model';
import { WINDOW_CONFIG } from '../platform/window';
import type { ConfigDocument } from './config-document.model';

/** The page can't start without the configuration, so a missing response must count as an error. */
const longestWaitMs = 30_000;

@Service()
export class ConfigApiService {
  private readonly httpClient = inject(HttpClient);
  private readonly config = inject(WINDOW_CONFIG);

  getConfig(): Promise<Partial<ConfigDocument> | null> {
    const context = new HttpContext().set(REQUIRES_AUTH, true);
    return firstValueFrom(
      this.httpClient
        .get<Partial<ConfigDocument> | null>(this.config.configUrl, { context })
        .pipe(timeout(longestWaitMs)),
    );
  }
}
