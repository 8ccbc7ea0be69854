/*
 * Swaps the two report request services for mocks when `useMocks` is set, and adds no providers
 * otherwise. Both mocks answer after a fixed delay, and build their rows from the ids that
 * `MockCompanyService` collects from the app's own queries, so the rows refer to users, campaigns
 * and numbers that the app knows. The row generators are imported when a report is requested, in
 * parallel with the company data and the delay.
 */
import { inject, type Provider, Service } from '@angular/core';
import type { RendererEnvironment } from '@core/environment/environment.model';
import { sleep } from '@core/utils/async-utils.model';
import { firstValueFrom } from 'rxjs';
import { BusinessNumbersQuery } from '../../business-numbers/business-numbers.query';
import { CampaignsQuery } from '../../campaigns/campaigns.query';
import { DispositionsQuery } from '../../dispositions/dispositions.query';
import { UsersGroupsQuery } from '../../users-groups/users-groups.query';
import { UsersQuery } from '../../users/users.query';
import type { ReportData, ReportNode } from '../report.model';
import {
  AnalyticsReportsApiService,
  AnalyticsReportsService,
} from '../requests/analytics-reports-api.service';
import { LogReportsService } from '../requests/log-reports-api.service';
import type { ReportQueryParams } from '../requests/report-query-params.model';
import type { MockCompany } from './mock-call-log';

const rowsNumber = 50;
const pageDelayMs = 2000;
const totalDelayMs = 5000;

/**
 * The date is taken when the rows are ready, after the delay, not when the request began.
 */
const toReport = (nodes: ReportData['nodes']): ReportData => ({
  nodes,
  requestDate: new Date().toISOString(),
});

/** Loads the company's real data for the mock reports. */
@Service()
export class MockCompanyService {
  private readonly businessNumbersQuery = inject(BusinessNumbersQuery);
  private readonly campaignsQuery = inject(CampaignsQuery);
  private readonly dispositionsQuery = inject(DispositionsQuery);
  private readonly usersGroupsQuery = inject(UsersGroupsQuery);
  private readonly usersQuery = inject(UsersQuery);

  async load(): Promise<MockCompany> {
    // `firstValueFrom` takes the first value of each stream, and rejects if a stream completes
    // without one. The result of `whenComplete()` isn't used, but waiting for it matters: the
    // campaigns are read synchronously below, so they must be loaded by then.
    const [users, numbers, workgroups, dispositions] = await Promise.all([
      firstValueFrom(this.usersQuery.selectAllExistingUsers()),
      firstValueFrom(this.businessNumbersQuery.all$),
      firstValueFrom(this.usersGroupsQuery.selectAll()),
      firstValueFrom(this.dispositionsQuery.selectAgentDispositions()),
      this.campaignsQuery.whenComplete(),
    ]);
    return {
      userGuids: users.map(({ userGuid }) => userGuid),
      campaignIds: this.campaignsQuery.getAll().map(({ id }) => id),
      archivedCampaignIds: Object.keys(this.campaignsQuery.getValue().archived),
      businessNumbers: numbers.map(({ number }) => number),
      workgroups,
      agentDispositionIds: dispositions.map(({ id }) => id),
    };
  }
}

/** Returns mock calls instead of sending requests to the request log. */
@Service({ autoProvided: false })
export class LogReportsMockService implements LogReportsService {
  private readonly mockCompanyService = inject(MockCompanyService);

  async getCallLogReport(): Promise<ReportData> {
    // The three steps run side by side, so the answer takes as long as the slowest one, and at
    // least `pageDelayMs`. If the company or the import fails, the report fails too.
    const [company, { generateCallLogData }] = await Promise.all([
      this.mockCompanyService.load(),
      import('./mock-call-log'),
      sleep(pageDelayMs),
    ]);
    return toReport(generateCallLogData(rowsNumber, company));
  }

  async getMessageLogReport(): Promise<ReportData> {
    await sleep(pageDelayMs);
    return toReport([]);
  }

  getCallLogTotalAmount(): Promise<number> {
    // The generator gets the same constant, so the total agrees with the number of rows requested
    // from it.
    return returnLate(rowsNumber);
  }

  getMessageLogTotalAmount(): Promise<number> {
    return returnLate(rowsNumber);
  }

  getCallLogExportLink(): Promise<string> {
    // `exportLink` is declared further down. That works because it is read when the method is
    // called, after the whole module has been evaluated.
    return returnLate(exportLink);
  }

  getMessageLogExportLink(): Promise<string> {
    return returnLate(exportLink);
  }
}

const exportLink =
  'https://backend.brevane.example/RequestsAPI/reports/6f1c1c7e-5f0b-4b1e-9a53-2f7e3f1f6a10';

/**
 * Takes longer than a page of rows (5000 instead of 2000), so a total requested together with the
 * rows arrives after them.
 */
async function returnLate<Value>(value: Value): Promise<Value> {
  await sleep(totalDelayMs);
  return value;
}

/** Returns mock rows for the analyses, but uses the real report profiles. */
@Service({ autoProvided: false })
export class AnalyticsReportsMockService extends AnalyticsReportsApiService {
  private readonly mockCompanyService = inject(MockCompanyService);

  override async getReport(params: ReportQueryParams): Promise<ReportData> {
    const [company, { generateReport }] = await Promise.all([
      this.mockCompanyService.load(),
      import('./mock-analysis'),
      sleep(600),
    ]);
    const rows = generateReport(params, company);
    const { breakdowns } = params;
    const secondaryId = breakdowns?.secondary;
    // With a secondary breakdown, a row that has a value for it is a detail row, and one without
    // is the total of its primary group. If two groups have a total and three details each, there
    // are eight rows but `entries` is 2. Without a secondary breakdown, each row counts.
    const isTotal = (row: ReportNode) => !secondaryId || !row[secondaryId];
    const totalRows = rows.filter(isTotal);
    return { ...toReport(rows), breakdowns, entries: totalRows.length };
  }

  override async export(): Promise<Blob> {
    throw new Error('not implemented');
  }
}

/**
 * A missing `reports` section counts as switched off.
 */
export const createReportMocks = (reports: RendererEnvironment['reports']): Provider[] =>
  reports?.useMocks
    ? [
        { provide: LogReportsService, useClass: LogReportsMockService },
        { provide: AnalyticsReportsService, useClass: AnalyticsReportsMockService },
      ]
    : [];
