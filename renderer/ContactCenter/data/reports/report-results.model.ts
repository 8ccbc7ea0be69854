import type { ReportData } from './report.model';
import { isSamePage, type ReportQueryParams } from './requests/report-query-params.model';

/** An answer, and what was asked for. */
export type ReportAnswer = { readonly request: ReportQueryParams; readonly data: ReportData };

/**
 * What stands below the header of a report. Rows are shown only as long as they answer what is
 * chosen.
 *
 * - `loading` → `shown`: the answer has come, or a mere refresh has failed
 * - `loading` → `failed`: there is no answer to what is chosen
 * - `shown`, `failed` → `loading`: something else is chosen, or the same is asked for again
 * - `failed` → `shown`: a request was repeated without a loading sign, and answered
 */
export type ReportResults =
  /** The rows of the last answer are out of view. */
  | { readonly state: 'loading'; readonly answer: ReportAnswer | null }
  | { readonly state: 'shown'; readonly answer: ReportAnswer }
  | { readonly state: 'failed'; readonly answer: null };

export const startLoading = ({ answer }: ReportResults): ReportResults => ({
  state: 'loading',
  answer,
});

/** Rows that have answered the same request before are as good as they were. */
export const failLoading = (
  { answer }: ReportResults,
  request: ReportQueryParams,
): ReportResults =>
  answer && isSamePage(answer.request, request)
    ? { state: 'shown', answer }
    : { state: 'failed', answer: null };

export const hasRows = ({ state, answer }: ReportResults): boolean =>
  state === 'shown' && answer.data.nodes.length > 0;
