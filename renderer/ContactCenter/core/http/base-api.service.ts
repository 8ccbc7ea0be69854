import { HttpClient } from '@angular/common/http';
import { inject } from '@angular/core';
import { switchMap, take, type Observable } from 'rxjs';
import { ConfigStateQuery } from '../config/config-state.query';
import type { Endpoints } from '../config/config-document.model';

/** The base class of API services. It reads the URLs of the endpoints from the configuration. */
export abstract class BaseApiService {
  protected readonly configQuery = inject(ConfigStateQuery);
  protected readonly $http = inject(HttpClient);
  /**
   * The service's name in error messages. Class names don't work, because the release build
   * shortens them.
   */
  protected abstract readonly serviceLogName: string;

  /** Calls `request` with the URL that `selectUrl` selects from the configured endpoints. */
  protected withConfigEndpoints<Result>(
    selectUrl: (endpoints: Endpoints) => string | undefined,
    request: (url: string) => Observable<Result>,
    tag = '',
  ): Observable<Result> {
    // Without `take(1)`, reloading the configuration would repeat a request in flight.
    const endpoints$ = this.configQuery.getEndpoints().pipe(take(1));
    return this.withObservable(endpoints$, selectUrl, request, tag);
  }

  protected withObservable<Source, Result>(
    source$: Observable<Source>,
    selectUrl: (source: Source) => string | undefined,
    request: (url: string) => Observable<Result>,
    tag = '',
  ): Observable<Result> {
    return source$.pipe(
      switchMap((source) => {
        const url = selectUrl(source);
        if (!url) throw new Error(`*** not found in the config: "${this.getLogtag(tag)}"`);
        return request(url);
      }),
    );
  }

  protected getLogtag(tag: string): string {
    return `*** ${this.serviceLogName}:${tag}`;
  }
}
