import type { IsoText } from '@core/utils/iso-text.model';
import type { LogCell } from './log-cells.model';

/**
 * The call log and the message log are defined in code. All other reports are called analyses and
 * are defined in the profiles file.
 */
export const LogReportId = { callLog: 'callLog', messageLog: 'messageLog' } as const;
export type LogReportId = (typeof LogReportId)[keyof typeof LogReportId];

/** The only analysis that other pages link to. */
export const TEAM_PRODUCTIVITY_ID = 'team-productivity';

export const isCallLogReportProfileId = (id: string): id is 'callLog' => id === LogReportId.callLog;
export const isMessageLogReportProfileId = (id: string): id is 'messageLog' =>
  id === LogReportId.messageLog;
export const isLogReportProfileId = (id: string): id is LogReportId =>
  isCallLogReportProfileId(id) || isMessageLogReportProfileId(id);
export const isAnalyticsReportProfileId = (id: string): boolean => !isLogReportProfileId(id);

export type ReportMode = 'table' | 'chart';
export type ReportExportType = 'csv';

export type ReportFilterKey =
  | 'date'
  | 'effective-duration'
  | 'service-level'
  | 'search'
  | 'directions'
  | 'results'
  | 'business-number'
  | 'employee'
  | 'workgroups'
  | 'campaigns'
  | 'agent-dispositions'
  | 'system-dispositions'
  | 'message-type'
  | 'media';

/** Determines how the cells of a column are read and shown. */
export type ReportColumnType =
  | 'date'
  | 'time'
  | 'dateTime'
  | 'duration'
  | 'string'
  | 'callDirection'
  | 'callResult'
  | 'employee'
  | 'employee-session'
  | 'client'
  | 'participants'
  | 'businessNumber'
  | 'recording'
  | 'note'
  | 'queue'
  | 'traceId'
  | 'campaign'
  | 'campaignExt'
  | 'disposition'
  | 'attachments'
  | 'message'
  | 'number'
  | 'percent'
  | 'quarter'
  | 'weekPeriod'
  | 'weekDay';

export type ReportGroupType = 'table' | 'breakdown';

/** The column chooser uses this group for columns that have no group. */
export const MISCELLANEOUS_GROUP_ID = 'miscellaneous';

/** The page number starts at 1. */
export type ReportPageParams = { pageNumber: number; size: number };

export const isFirstPage = ({ pageNumber }: ReportPageParams): boolean => pageNumber === 1;
export const toFirstPage = ({ size }: ReportPageParams): ReportPageParams => ({
  pageNumber: 1,
  size,
});

/** The ids of the breakdown columns that the rows are grouped by. */
export type BreakdownPair = { primary?: string; secondary?: string };

/** The values of a cell in an analysis, in the order of the aliases that the column shows. */
export type AnalyticsCell = readonly (string | number | null)[];
/** Maps column ids to the values of the cells. Columns without a value are missing. */
export type ReportNode = Readonly<Record<string, AnalyticsCell | LogCell>>;
/** The total row for one value of the primary breakdown, and the rows that add up to this total. */
export type ReportNodeGroup = { readonly total: ReportNode; readonly details: ReportNode[] };

/** One page of a report, in the order of the service's response. */
export type ReportData = {
  nodes: readonly ReportNode[] | readonly ReportNodeGroup[];
  /**
   * The number of rows on all pages. Missing for the logs, because a separate request counts their
   * rows.
   */
  entries?: number;
  /** Only set for analyses. */
  breakdowns?: BreakdownPair;
  /** The time when the response arrived. */
  requestDate: IsoText;
};

/**
 * Whether the report has two breakdowns. Either all nodes are groups or none, so checking the first
 * node is enough.
 */
export const isGrouped = (nodes: ReportData['nodes']): nodes is readonly ReportNodeGroup[] => {
  const [firstNode] = nodes;
  return !!firstNode && Array.isArray(firstNode.details) && !!firstNode.total;
};
