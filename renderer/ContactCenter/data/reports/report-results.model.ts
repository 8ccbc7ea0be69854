import type { ReportData } from './report.model';
import { isSamePage, type ReportQueryParams } from './requests/report-query-params.model';

/** The data of a report, and the request that it answers. */
export type ReportAnswer = { readonly request: ReportQueryParams; readonly data: ReportData };

/**
 * What a report shows below its header. The rows always match the user's current settings.
 *
 * - `loading` → `shown`: the answer has arrived, or reloading the same rows has failed
 * - `loading` → `failed`: the request has failed, and there are no rows for the current settings
 * - `shown`, `failed` → `loading`: the user has changed the settings or repeats the request
 * - `failed` → `shown`: a retry without a loading placeholder was successful
 */
export type ReportResults =
  /** The rows of the last answer are hidden. */
  | { readonly state: 'loading'; readonly answer: ReportAnswer | null }
  | { readonly state: 'shown'; readonly answer: ReportAnswer }
  | { readonly state: 'failed'; readonly answer: null };

export const startLoading = ({ answer }: ReportResults): ReportResults => ({
  state: 'loading',
  answer,
});

/** Shows the last answer again if it belongs to the same request. Otherwise, there is nothing to show. */
export const failLoading = (
  { answer }: ReportResults,
  request: ReportQueryParams,
): ReportResults =>
  answer && isSamePage(answer.request, request)
    ? { state: 'shown', answer }
    : { state: 'failed', answer: null };

export const hasRows = ({ state, answer }: ReportResults): boolean =>
  state === 'shown' && answer.data.nodes.length > 0;
