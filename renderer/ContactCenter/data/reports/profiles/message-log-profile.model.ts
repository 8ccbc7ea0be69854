/*
 * Builds the fixed profile of the message log, a report that exists only as a table. One list of
 * columns supplies the union of column ids, the groups of the column chooser and the columns of
 * the report, so a change to the list reaches all three. The filters are written out separately,
 * and the search among them relies on some of the column ids.
 */
import { LogReportId } from '../report.model';
import { DEFAULT_PERIOD_ID, reportDatePresets } from '../report-period.model';
import type { ReportProfile } from '../report-profile.model';
import { type LogColumn, toColumns, toGroups } from './log-structure.model';

/**
 * "as const" keeps the ids as literals, so the id type below is a union and not just string, while
 * "satisfies" still checks each entry. The ids contact, note, message and requestGuid also appear
 * in searchTypeColumnIds, so renaming one cuts its search off from the column. The ordering has no
 * defaultOrder, so getDefaultSorting turns it into { id: 'time-stamp', order: 'desc' }.
 */
const columns = [
  {
    id: 'timeStamp',
    name: 'Timestamp',
    type: 'dateTime',
    groupId: 'essentials',
    primary: true,
    selected: true,
    disabled: true,
    ordering: [{ id: 'time-stamp', default: true }],
  },
  {
    id: 'direction',
    name: 'Direction',
    type: 'callDirection',
    groupId: 'essentials',
    selected: true,
  },
  {
    id: 'contact',
    name: 'Contact',
    type: 'client',
    groupId: 'contact-information',
    selected: true,
  },
  {
    id: 'employee',
    name: 'Employee',
    type: 'employee',
    groupId: 'employee-information',
    selected: true,
    description:
      'Message sender. There is no employee associated with inbound messages as they are received by a business number, not a specific person.',
  },
  {
    id: 'businessNumber',
    name: 'Business Number',
    type: 'businessNumber',
    groupId: 'employee-information',
    selected: true,
  },
  {
    id: 'segments',
    name: 'Segments',
    type: 'number',
    groupId: 'technical-details',
    selected: true,
    description:
      'Number of message segments used for each SMS. An SMS message can contain a max of 160 characters. If a message exceeds this limit, it will be divided into multiple segments. MMS are never divided in segments.',
  },
  { id: 'message', name: 'Message', type: 'message', groupId: 'content-and-note', selected: true },
  {
    id: 'attachments',
    name: 'Attachments',
    type: 'attachments',
    groupId: 'content-and-note',
    selected: true,
  },
  {
    id: 'note',
    name: 'Note',
    type: 'note',
    groupId: 'content-and-note',
    selected: true,
    description: 'Last version of the note left for a message',
  },
  {
    id: 'requestGuid',
    name: 'Trace ID',
    type: 'traceId',
    groupId: 'technical-details',
    selected: true,
    description: 'Internal technical ID that Support may need to troubleshoot issues',
  },
] as const satisfies readonly LogColumn[];

/** If you add a column, define its fields in `log-columns` and its cell in `log-answer`. */
export type MessageLogColumnId = (typeof columns)[number]['id'];

/**
 * Without a feature, isReportProfileAvailable falls back to 'log' and asks only for the right to
 * view basic reports. A stored mode of 'chart' becomes 'table' in getReportMode, because 'chart'
 * isn't among the available modes.
 */
export const messageLogProfile: ReportProfile = {
  id: LogReportId.messageLog,
  name: 'Message log',
  source: LogReportId.messageLog,
  availableModes: ['table'],
  defaultMode: 'table',
  export: ['csv'],
  reportStructure: {
    filters: [
      { id: 'date', options: { defaultPreset: DEFAULT_PERIOD_ID, presets: reportDatePresets } },
      { id: 'search', acceptableProperties: ['message', 'traceId', 'client', 'note'] },
      { id: 'message-type' },
      { id: 'directions', hideCampaignAndInternalOptions: true },
      { id: 'business-number', allowed: 'message' },
      { id: 'employee', hideNoEmployeeOption: true, availableForRole: 'all' },
    ],
    groups: toGroups(columns, {
      essentials: 'Essentials',
      'contact-information': 'Contact information',
      'employee-information': 'Employee information',
      'content-and-note': 'Content and note',
      'technical-details': 'Technical details',
    }),
    columns: toColumns(columns),
    chartGroups: [],
  },
};
