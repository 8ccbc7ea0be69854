import type { Provider } from '@angular/core';
import { WebphoneItemQuery } from './webphone-item.query';
import { WebphoneItemStateActualizer } from './webphone-item-state.actualizer';
import { WebphoneItemStateService } from './webphone-item-state.service';
import { WebphoneItemStore } from './webphone-item.store';
import { WebphoneItemThirdPartyListener } from './webphone-item-third-party.listener';

/** Each card has its own instances of these services, shared by the components inside the card. */
export const webphoneItemProviders: Provider[] = [
  WebphoneItemStore,
  WebphoneItemQuery,
  WebphoneItemStateService,
  WebphoneItemStateActualizer,
  WebphoneItemThirdPartyListener,
];
