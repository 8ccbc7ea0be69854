/*
 * Exposes parts of the roles page's view state as observables, for readers that shouldn't need to
 * use the store itself.
 */
import { inject, Service } from '@angular/core';
import { BaseQuery } from '@core/store/base-query';
import { type RolesViewState, RolesViewStore } from './roles-view.store';

@Service({ autoProvided: false })
export class RolesViewStateQuery extends BaseQuery<RolesViewState> {
  readonly uiAction$ = this.select('uiAction');
  readonly copyFrom$ = this.select('copyFrom');

  constructor() {
    super(inject(RolesViewStore), () => true);
  }
}
