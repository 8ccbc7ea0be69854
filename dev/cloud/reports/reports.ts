import { StatusHistory } from '../scenario/status-history.ts';
import { type Service } from '../service.ts';
import { offerAnalytics } from './analytics.ts';
import { offerLogs } from './logs.ts';

/** Everything that the reports ask for. */
export function offerReports(service: Service): void {
  offerAnalytics(service, new StatusHistory(service.scenario));
  offerLogs(service);
}
