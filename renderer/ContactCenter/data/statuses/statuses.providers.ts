import type { Provider } from '@angular/core';
import {
  ActiveStatusesApiService,
  HttpActiveStatusesApiService,
} from './active-statuses-api.service';
import { HttpMainStatusesApiService, MainStatusesApiService } from './main-statuses-api.service';

/** What the statuses ask of the cloud service goes over HTTP. */
export const statusesProviders: Provider[] = [
  { provide: ActiveStatusesApiService, useClass: HttpActiveStatusesApiService },
  { provide: MainStatusesApiService, useClass: HttpMainStatusesApiService },
];
