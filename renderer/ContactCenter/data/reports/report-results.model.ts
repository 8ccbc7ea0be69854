import type { ReportData } from './report.model';
import { isSamePage, type ReportQueryParams } from './requests/report-query-params.model';

/** The data of a report, and the request that returned it. */
export type ReportAnswer = { readonly request: ReportQueryParams; readonly data: ReportData };

/**
 * What a report shows below its header. The rows always match the user's current settings.
 *
 * - `loading` → `shown`: the response has arrived, or a reload has failed and the previous rows are
 *   shown again
 * - `loading` → `failed`: the request has failed, and there are no rows for the current settings
 * - `shown`, `failed` → `loading`: the user has changed the settings or reloads the report
 * - `failed` → `shown`: the connection is back, and an automatic retry has succeeded
 */
export type ReportResults =
  /** The rows from the previous response are kept, but hidden. */
  | { readonly state: 'loading'; readonly answer: ReportAnswer | null }
  | { readonly state: 'shown'; readonly answer: ReportAnswer }
  | { readonly state: 'failed'; readonly answer: null };

export const startLoading = ({ answer }: ReportResults): ReportResults => ({
  state: 'loading',
  answer,
});

/** Returns the next state after a failed request. If a reload failed, it keeps the old rows. */
export const failLoading = (
  { answer }: ReportResults,
  request: ReportQueryParams,
): ReportResults =>
  answer && isSamePage(answer.request, request)
    ? { state: 'shown', answer }
    : { state: 'failed', answer: null };

export const hasRows = ({ state, answer }: ReportResults): boolean =>
  state === 'shown' && answer.data.nodes.length > 0;
