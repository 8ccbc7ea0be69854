import { Service } from '@angular/core';
import { BaseStore } from '@core/store/base-store';
import { randomGuid } from '@core/utils/guid-utils.model';

export type WebphoneItemSize = 'small' | 'large';

/** How the cards of a panel open. */
export type WebphoneUiState = {
  defaultState: WebphoneItemSize;
  defaultDialpadState: WebphoneItemSize;
};

/** One for each panel. */
@Service({ autoProvided: false })
export class WebphoneUiStateStore extends BaseStore<WebphoneUiState> {
  constructor() {
    super(
      { defaultState: 'small', defaultDialpadState: 'small' },
      { name: `webphone-widget__${randomGuid()}` },
    );
  }
}
