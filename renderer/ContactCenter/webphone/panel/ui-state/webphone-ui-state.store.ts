import { Service } from '@angular/core';
import { BaseStore } from '@core/store/base-store';
import { randomGuid } from '@core/utils/guid-utils.model';

export type WebphoneItemSize = 'small' | 'large';

/** The initial state of the idle card. */
export type WebphoneUiState = {
  defaultState: WebphoneItemSize;
  defaultDialpadState: WebphoneItemSize;
};

/** Each softphone panel has its own instance. */
@Service({ autoProvided: false })
export class WebphoneUiStateStore extends BaseStore<WebphoneUiState> {
  constructor() {
    super(
      { defaultState: 'small', defaultDialpadState: 'small' },
      { name: `webphone-widget__${randomGuid()}` },
    );
  }
}
