import type { Provider } from '@angular/core';
import { SoftphoneCalls } from '@data/live-calls/softphone-calls';
import {
  HttpWebphoneRingApiService,
  WebphoneRingApiService,
} from './state/webphone-ring-api.service';
import { WebphoneSoftphoneCalls } from './calls/webphone-softphone-calls';

/** Only these softphone services need a provider. The others are provided automatically. */
export const webphoneProviders: Provider[] = [
  { provide: WebphoneRingApiService, useClass: HttpWebphoneRingApiService },
  { provide: SoftphoneCalls, useExisting: WebphoneSoftphoneCalls },
];
