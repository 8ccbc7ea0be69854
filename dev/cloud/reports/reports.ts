import { StatusHistory } from '../scenario/status-history.ts';
import { type Service } from '../service.ts';
import { offerAnalytics } from './analytics.ts';
import { offerLogs } from './logs.ts';

export function offerReports(service: Service): void {
  offerAnalytics(service, new StatusHistory(service.scenario));
  offerLogs(service);
}
