import type { Provider } from '@angular/core';
import { SoftphoneCalls } from '@data/live-calls/softphone-calls';
import {
  HttpWebphoneRingApiService,
  WebphoneRingApiService,
} from './state/webphone-ring-api.service';
import { WebphoneSoftphoneCalls } from './calls/webphone-softphone-calls';

/** All other softphone services are provided automatically. */
export const webphoneProviders: Provider[] = [
  { provide: WebphoneRingApiService, useClass: HttpWebphoneRingApiService },
  { provide: SoftphoneCalls, useExisting: WebphoneSoftphoneCalls },
];
