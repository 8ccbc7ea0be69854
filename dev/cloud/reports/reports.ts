/*
 * Registers the analytics and log routes on a service, and gives analytics a status history of the
 * service's scenario.
 */
import { StatusHistory } from '../scenario/status-history.ts';
import { type Service } from '../service.ts';
import { addAnalyticsRoutes } from './analytics.ts';
import { addLogRoutes } from './logs.ts';

export function addReportRoutes(service: Service): void {
  addAnalyticsRoutes(service, new StatusHistory(service.scenario));
  addLogRoutes(service);
}
