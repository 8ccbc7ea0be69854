/*
 * Gives read access to the dispositions in the store and picks out the system, agent and
 * configurable ones. The constructor hands the base class a loader that fills the store and, once
 * that has succeeded, starts the regular refresh.
 */
import { inject, Service } from '@angular/core';
import { BaseQueryEntity } from '@core/store/base-query-entity';
import { whenLoaded } from '@core/store/when-loaded';
import type { Observable } from 'rxjs';
import {
  type Disposition,
  isAgentDisposition,
  isConfigurableDisposition,
  isSystemDisposition,
} from './disposition.model';
import { DispositionsActualizer } from './dispositions-actualizer';
import { DispositionsStore } from './dispositions.store';

@Service()
export class DispositionsQuery extends BaseQueryEntity<Disposition> {
  constructor() {
    const store = inject(DispositionsStore);
    const actualizer = inject(DispositionsActualizer);
    super(store, async () => {
      const isLoaded = await store.init();
      // A failed load starts no refresh. The base class still gets `false` as the result.
      if (isLoaded) actualizer.refreshRegularly();
      return isLoaded;
    });
  }

  /** Delays the values of `selection$` until the dispositions are loaded. */
  withLoading<Value>(selection$: Observable<Value>): Observable<Value> {
    return whenLoaded(this, selection$);
  }

  selectSystemDispositions(): Observable<readonly Disposition[]> {
    return this.withLoading(this.selectAll({ filterBy: isSystemDisposition }));
  }

  selectAgentDispositions(): Observable<readonly Disposition[]> {
    return this.withLoading(this.selectAll({ filterBy: isAgentDisposition }));
  }

  /** Emits the dispositions that can have a retry rule in a campaign. */
  selectConfigurable(): Observable<readonly Disposition[]> {
    // Isn't wrapped in `withLoading`, so unlike the two selections above it doesn't hold back
    // values that come before the list is loaded.
    return this.selectAll({ filterBy: isConfigurableDisposition });
  }
}
