/*
 * Reads the default card sizes of one softphone panel, from the store instance injected alongside
 * it.
 */
import { inject, Service } from '@angular/core';
import { StoreQuery } from '@core/store/store-query';
import { type WebphoneUiState, WebphoneUiStateStore } from './webphone-ui-state.store';

@Service({ autoProvided: false })
export class WebphoneUiStateQuery extends StoreQuery<WebphoneUiState> {
  constructor() {
    super(inject(WebphoneUiStateStore));
  }
}
