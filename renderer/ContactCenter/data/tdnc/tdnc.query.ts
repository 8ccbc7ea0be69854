import { inject, Service } from '@angular/core';
import { BaseQueryEntity } from '@core/store/base-query-entity';
import { map } from 'rxjs';
import type { TdncList } from './tdnc-list.model';
import { TdncStore } from './tdnc.store';

@Service()
export class TdncQuery extends BaseQueryEntity<TdncList> {
  /** A tenant has one list, or none. */
  readonly currentList$ = this.selectFirst().pipe(map((list) => list ?? null));

  constructor() {
    const store = inject(TdncStore);
    super(store, (options) => store.load(options));
  }
}
