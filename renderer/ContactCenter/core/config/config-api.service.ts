import { HttpClient, HttpContext } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { REQUIRES_AUTH } from '../auth/requires-auth.model';
import { WINDOW_CONFIG } from '../platform/window';
import type { ConfigDocument } from './config-document.model';

@Service()
export class ConfigApiService {
  private readonly httpClient = inject(HttpClient);
  private readonly config = inject(WINDOW_CONFIG);

  getConfig(): Promise<Partial<ConfigDocument> | null> {
    const context = new HttpContext().set(REQUIRES_AUTH, true);
    return firstValueFrom(
      this.httpClient.get<Partial<ConfigDocument> | null>(this.config.configUrl, { context }),
    );
  }
}
