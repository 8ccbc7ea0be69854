import { inject, Service } from '@angular/core';
import { BaseQueryEntity } from '@core/store/base-query-entity';
import { map } from 'rxjs';
import type { TdncList } from './tdnc-list.model';
import { TdncStore } from './tdnc.store';

@Service()
export class TdncQuery extends BaseQueryEntity<TdncList> {
  /** Emits null if the tenant has no list. A tenant never has more than one. */
  readonly currentList$ = this.selectFirst().pipe(map((list) => list ?? null));

  constructor() {
    const store = inject(TdncStore);
    super(store, (options) => store.load(options));
  }
}
