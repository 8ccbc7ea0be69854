import type { Provider } from '@angular/core';
import { WebphoneItemQuery } from './webphone-item.query';
import { WebphoneItemStateActualizer } from './webphone-item-state.actualizer';
import { WebphoneItemStateService } from './webphone-item-state.service';
import { WebphoneItemStore } from './webphone-item.store';
import { WebphoneItemThirdPartyListener } from './webphone-item-third-party.listener';

/** Every card has its own; its views find them by injection. */
export const webphoneItemProviders: Provider[] = [
  WebphoneItemStore,
  WebphoneItemQuery,
  WebphoneItemStateService,
  WebphoneItemStateActualizer,
  WebphoneItemThirdPartyListener,
];
