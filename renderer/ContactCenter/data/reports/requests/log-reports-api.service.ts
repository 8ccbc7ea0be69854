/*
 * Loads call and message reports, their totals and their export links from the request log. The
 * abstract class is the token that other code injects, and its factory supplies the implementation
 * below. The public methods only choose a `LogSource` and pass it to a private method for items,
 * totals or links. Those go through `request`, which reads the config, builds the query, sends it
 * and picks the answer out of the returned data.
 */
import { inject, Service } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { joinUrl } from '@core/http/join-url.model';
import type { IsoText } from '@core/utils/iso-text.model';
import { assertDefined } from '@core/utils/value-utils.model';
import { firstValueFrom } from 'rxjs';
import type { ReportData } from '../report.model';
import { GqlClient } from './gql-client.service';
import type { GqlQuery } from './gql-query.model';
import { mapCallLog, mapMessageLog } from './log-answer.model';
import type { CallLogItem, MessageLogItem } from './log-items.model';
import {
  buildCountQuery,
  buildExportQuery,
  buildLogQuery,
  callLogSource,
  type LogSource,
  messageLogSource,
} from './log-query.model';
import type { ReportQueryParams, ReportRequest } from './report-query-params.model';

/** Sends requests to the request log. Tests provide their own implementation. */
@Service({ factory: (): LogReportsService => inject(LogReportsApiService) })
export abstract class LogReportsService {
  /**
   * Returns the entries of one page, mapped to the requested columns.
   */
  abstract getCallLogReport(params: ReportQueryParams): Promise<ReportData>;
  /** Returns the number of calls on all pages. */
  abstract getCallLogTotalAmount(request: ReportRequest): Promise<number>;
  /** Returns the URL of a CSV file. */
  abstract getCallLogExportLink(request: ReportRequest): Promise<string>;
  abstract getMessageLogReport(params: ReportQueryParams): Promise<ReportData>;
  abstract getMessageLogTotalAmount(request: ReportRequest): Promise<number>;
  abstract getMessageLogExportLink(request: ReportRequest): Promise<string>;
}

/**
 * `totalCount` is unknown on purpose, so that `getTotalAmount` has to check its type before
 * returning it.
 */
type LogPage<Item> = { items?: Item[]; totalCount?: unknown };

/**
 * The factory above refers to this class before it is declared. That works because the arrow
 * function only reads the name when the service is injected; a direct reference in the decorator
 * would fail while the module loads.
 */
@Service()
export class LogReportsApiService implements LogReportsService {
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly gqlClient = inject(GqlClient);

  /**
   * The same `columns` decide which fields are requested and how the items are mapped. Both steps
   * need the same list, since fields of other columns are missing in the items.
   */
  async getCallLogReport(params: ReportQueryParams): Promise<ReportData> {
    return mapCallLog(await this.getItems<CallLogItem>(callLogSource, params), params.columns);
  }

  getCallLogTotalAmount(request: ReportRequest): Promise<number> {
    return this.getTotalAmount(callLogSource, request);
  }

  getCallLogExportLink(request: ReportRequest): Promise<string> {
    return this.getExportLink(callLogSource, request);
  }

  async getMessageLogReport(params: ReportQueryParams): Promise<ReportData> {
    const items = await this.getItems<MessageLogItem>(messageLogSource, params);
    return mapMessageLog(items, params.columns);
  }

  getMessageLogTotalAmount(request: ReportRequest): Promise<number> {
    return this.getTotalAmount(messageLogSource, request);
  }

  getMessageLogExportLink(request: ReportRequest): Promise<string> {
    return this.getExportLink(messageLogSource, request);
  }

  private async getItems<Item>(source: LogSource, params: ReportQueryParams): Promise<Item[]> {
    const page = await this.request<LogPage<Item>>(source.field, (accountCreated) =>
      buildLogQuery(source, params, params.pageParams, accountCreated),
    );
    // An answer without items becomes an empty report, not an error.
    return page.items ?? [];
  }

  private async getTotalAmount(source: LogSource, request: ReportRequest): Promise<number> {
    const { totalCount } = await this.request<LogPage<unknown>>(source.field, (accountCreated) =>
      buildCountQuery(source, request, accountCreated),
    );
    // The answer is only typed, not validated, so a missing or non-numeric total is rejected here.
    // A total of 0 is valid.
    if (typeof totalCount !== 'number') throw new Error('invalid type of total count');
    return totalCount;
  }

  private async getExportLink(source: LogSource, request: ReportRequest): Promise<string> {
    // Unlike the page query, the export query answers with a list, of which only the first element
    // is used. If the list is empty, `report` is undefined and the type check below throws.
    const [report] = await this.request<{ downloadLink?: unknown }[]>(
      source.reportField,
      (accountCreated) => buildExportQuery(source, request, accountCreated),
    );
    const link = report?.downloadLink;
    if (typeof link !== 'string') throw new Error('invalid type of export link');
    return link;
  }

  /**
   * `field` has to be the name that the built query asks for, because the answer is looked up
   * under it. The query is passed as a callback, since the creation time of the account is only
   * known once the config has been read.
   */
  private async request<Answer>(
    field: string,
    buildQuery: (accountCreated: IsoText) => GqlQuery,
  ): Promise<Answer> {
    // Takes the first config that is emitted and waits for it if necessary. Later changes of the
    // config only affect later requests.
    const { endpoints, subscriptionLimits } = await firstValueFrom(this.configStateQuery.$config);
    const message = '*** not found in the config: "*** LogReportsApiService:request"';
    const url = joinUrl(assertDefined(endpoints.requestsApiBaseUrl, message), 'requestlog');
    const query = buildQuery(subscriptionLimits.CreatedDateTime);
    const data = await this.gqlClient.request<Record<string, Answer>>(url, query);
    return assertDefined(data[field]);
  }
}
