import type { Provider } from '@angular/core';
import { rendererEnvironment } from '@core/environment/environment';
import { createStatusMocks } from '@data/statuses/mocks/status-mocks.providers';

/** What `rendererEnvironment.users` switches on takes the place of the service. */
export const mockProviders: Provider[] = [createStatusMocks(rendererEnvironment.users)];
