import type { ReportColumnType } from '@data/reports/report.model';

type CellFamily = 'figure' | 'time' | 'people' | 'call' | 'dialer' | 'content' | 'text';

/**
 * Groups the column types, so that the cell template needs fewer branches. Each branch adds a DOM
 * node to every cell, even if it isn't taken, and a table has hundreds of cells.
 */
export const cellFamilies: Record<ReportColumnType, CellFamily> = {
  duration: 'figure',
  number: 'figure',
  percent: 'figure',
  dateTime: 'time',
  date: 'time',
  time: 'time',
  quarter: 'time',
  weekPeriod: 'time',
  weekDay: 'time',
  client: 'people',
  employee: 'people',
  'employee-session': 'people',
  participants: 'people',
  callResult: 'call',
  businessNumber: 'call',
  queue: 'call',
  recording: 'call',
  disposition: 'dialer',
  campaign: 'dialer',
  campaignExt: 'dialer',
  note: 'content',
  message: 'content',
  attachments: 'content',
  traceId: 'content',
  string: 'content',
  callDirection: 'text',
};
