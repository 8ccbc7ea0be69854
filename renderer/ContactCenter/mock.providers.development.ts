/*
 * Passes switches from `rendererEnvironment` to the factories that supply the providers for each
 * data area. Statuses and users share the `users` switch, so generated data for these two is
 * turned on or off together.
 */
import type { Provider } from '@angular/core';
import { rendererEnvironment } from '@core/environment/environment';
import { createCampaignMocks } from '@data/campaigns/mocks/campaigns-mock-api.service';
import { createReportMocks } from '@data/reports/mocks/report-mocks.providers';
import { createStatusMocks } from '@data/statuses/mocks/status-mocks.providers';
import { createUserMocks } from '@data/users/mocks/users-mock-api.service';

const { powerDialer, reports, users } = rendererEnvironment;

/** Replaces the API services for which `rendererEnvironment` enables generated data. */
export const mockProviders: Provider[] = [
  createCampaignMocks(powerDialer),
  createReportMocks(reports),
  createStatusMocks(users),
  createUserMocks(users),
];
