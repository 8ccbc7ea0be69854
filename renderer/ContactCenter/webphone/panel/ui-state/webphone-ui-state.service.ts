/*
 * Writes the default card sizes to the panel's store. The panel calls it in `ngOnInit`, before
 * start-up, for the sizes given in its parameters.
 */
import { inject, Service } from '@angular/core';
import { type WebphoneItemSize, WebphoneUiStateStore } from './webphone-ui-state.store';

@Service({ autoProvided: false })
export class WebphoneUiStateService {
  private readonly store = inject(WebphoneUiStateStore);

  updateDefaultState(defaultState: WebphoneItemSize): void {
    this.store.update({ defaultState });
  }

  updateDefaultDialpadState(defaultDialpadState: WebphoneItemSize): void {
    this.store.update({ defaultDialpadState });
  }
}
