/*
 * Derives two streams, the tenant's id and its index, from one shared view of the configuration
 * state. A reload puts the state back into loading, so the values pause until it ends and are
 * repeated only if they differ.
 */
import { inject, Service } from '@angular/core';
import { distinctUntilChanged, map, type Observable } from 'rxjs';
import { filterDefined } from '../utils/stream-operators.model';
import { ConfigStateQuery } from './config-state.query';

/** Emits the tenant when the configuration has loaded. Subscribing doesn't start the load. */
@Service()
export class TenantQuery {
  /**
   * While loading, `authInfo` is mapped to undefined and filtered out, because a document from an
   * earlier load may still be in the state.
   */
  private readonly authInfo$ = inject(ConfigStateQuery)
    .select()
    .pipe(
      map(({ authInfo, loading }) => (loading ? undefined : authInfo)),
      filterDefined(),
    );

  selectId(): Observable<string> {
    return this.authInfo$.pipe(
      map(({ tenantId }) => tenantId),
      distinctUntilChanged(),
    );
  }

  selectIdx(): Observable<number> {
    return this.authInfo$.pipe(
      map(({ tenantIdx }) => tenantIdx),
      distinctUntilChanged(),
    );
  }
}
