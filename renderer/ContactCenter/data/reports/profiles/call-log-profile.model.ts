/*
 * Defines the call log report as a constant that is built once, when the module loads. The
 * `columns` array is the single source for three things: the column id type, the flat column list
 * and the grouped column list. `toColumns` fills in the fields that log columns leave out, while
 * `toGroups` sorts the same entries into named groups by their `groupId`. Unlike the analysis
 * profiles, this one needs no catalogs, so its disposition columns are fixed: one for the system
 * disposition and one for the agent disposition, whatever dispositions the account has.
 */
import { OnboardingFeatureIds } from '@ui-kit/onboarding/feature-hints.model';
import { LogReportId } from '../report.model';
import type { ReportProfile } from '../report-profile.model';
import { DEFAULT_PERIOD_ID, reportDatePresets } from '../report-period.model';
import { toColumns, toGroups, type LogColumn } from './log-structure.model';

/**
 * Shared by the campaign column, both disposition columns and seven of the nine call metrics. The
 * dial column has a feature id of its own and the total column has none, so changing this constant
 * affects neither of them.
 */
const onboardingFeatureId = OnboardingFeatureIds.outCampInCallLog;

/**
 * The order matters: it is kept in the flat list and inside each group. For example, `campaign`
 * comes after the recording and note columns here, but in the "Essentials" group it directly
 * follows `result`. Each `groupId` must equal a key of the names passed to `toGroups` below,
 * otherwise the column is in the flat list but in no group. Only `callStart` defines an
 * `ordering`; the others get an empty one. `as const` keeps the ids as literals, so that
 * `CallLogColumnId` is a union of them instead of `string`, and `satisfies` checks the fields
 * without widening those literals.
 */
const columns = [
  {
    id: 'callStart',
    name: 'Call start time',
    type: 'dateTime',
    groupId: 'essentials',
    primary: true,
    selected: true,
    disabled: true,
    ordering: [{ id: 'call-start', default: true }],
  },
  { id: 'callEnd', name: 'Call end time', type: 'dateTime', groupId: 'essentials' },
  {
    id: 'direction',
    name: 'Direction',
    type: 'callDirection',
    groupId: 'essentials',
    selected: true,
  },
  { id: 'result', name: 'Result', type: 'callResult', groupId: 'essentials', selected: true },
  {
    id: 'contact',
    name: 'Contact',
    type: 'client',
    groupId: 'contact-information',
    selected: true,
    description:
      "See the client's name & number or your colleague's name & extension for internal calls",
  },
  {
    id: 'owner',
    name: 'Call owner',
    type: 'employee',
    groupId: 'employee-information',
    selected: true,
    description:
      'Primary agent involved in the call.<ul>' +
      '<li>It can be the first agent to answer an inbound call, the caller in outbound or internal calls, or the agent who missed a direct call.</li>' +
      "<li>The general voicemail box label appears when the entire group misses the call and it is routed to the group's general voicemail box due to a no-answer rule. It also appears if the call is directly routed to the general voicemail box, allowing all users in the account to access it.</li>" +
      '<li>If the call owner field is empty, it means the entire group missed the call.</li></ul>',
  },
  {
    id: 'participants',
    name: 'Participants',
    type: 'participants',
    groupId: 'employee-information',
    selected: true,
    description:
      "Everyone involved in a call, including group members who received a call and other employees or external numbers to which it was transferred. They're listed in order of involvement.",
  },
  {
    id: 'businessNumber',
    name: 'Business number',
    type: 'businessNumber',
    groupId: 'employee-information',
    selected: true,
  },
  {
    id: 'callRecord',
    name: 'Recording',
    type: 'recording',
    groupId: 'media-and-note',
    selected: true,
  },
  {
    id: 'note',
    name: 'Note',
    type: 'note',
    groupId: 'media-and-note',
    selected: true,
    description: 'Last version of the note left for a call',
  },
  {
    id: 'campaign',
    name: 'Campaign',
    type: 'campaign',
    groupId: 'essentials',
    description: 'Outbound campaign during which the call was made',
    onboardingFeatureId,
  },
  {
    id: 'workgroup',
    name: 'Workgroup',
    type: 'queue',
    groupId: 'employee-information',
    description: 'Workgroup a call was initially directed to',
  },
  {
    id: 'systemDisposition',
    name: 'System disposition',
    type: 'disposition',
    groupId: 'dispositions',
    description: 'Automated call categorization',
    onboardingFeatureId,
  },
  {
    id: 'agentDisposition',
    name: 'Agent disposition',
    type: 'disposition',
    groupId: 'dispositions',
    description: 'Call outcome as selected by agent',
    onboardingFeatureId,
  },
  {
    id: 'total',
    name: 'Total',
    type: 'duration',
    groupId: 'call-metrics',
    selected: true,
    description: 'Total duration of a call including greetings, wait, talk, and hold time.',
  },
  {
    id: 'handleTimeInSec',
    name: 'Handle',
    type: 'duration',
    groupId: 'call-metrics',
    description:
      'Total time an agent spent on a call from the moment the call was connected to the moment it was finished, including wrap-up time',
    onboardingFeatureId,
  },
  {
    id: 'previewTimeInSec',
    name: 'Preview',
    type: 'duration',
    groupId: 'call-metrics',
    description: "Duration of the agent's preview of a record (preview campaigns only)",
    onboardingFeatureId,
  },
  {
    id: 'greetingsTimeInSec',
    name: 'Greetings',
    type: 'duration',
    groupId: 'call-metrics',
    description: 'Duration of all greetings heard by a contact',
    onboardingFeatureId,
  },
  {
    id: 'dialTimeInSec',
    name: 'Dial',
    type: 'duration',
    groupId: 'call-metrics',
    description: 'How long a call center waited for the contact’s answer',
    onboardingFeatureId: OnboardingFeatureIds.callLogDialTime,
  },
  {
    id: 'waitTimeInSec',
    name: 'Wait',
    type: 'duration',
    groupId: 'call-metrics',
    description: 'How long a contact waited for the agent’s answer, excluding greetings',
    onboardingFeatureId,
  },
  {
    id: 'talkTimeInSec',
    name: 'Talk',
    type: 'duration',
    groupId: 'call-metrics',
    description: 'Total conversation time, excluding time spent on hold',
    onboardingFeatureId,
  },
  {
    id: 'holdTimeInSec',
    name: 'Hold',
    type: 'duration',
    groupId: 'call-metrics',
    description: 'Total time of a call being on hold',
    onboardingFeatureId,
  },
  {
    id: 'transferTimeInSec',
    name: 'Transfer',
    type: 'duration',
    groupId: 'call-metrics',
    description:
      "Time spent by a caller waiting for the transferee's response after a call has been transferred",
    onboardingFeatureId,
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
export type CallLogColumnId = (typeof columns)[number]['id'];

/**
 * The filters are written here in their final shape, because this profile doesn't go through
 * `mapReportProfile`. That is why the date presets and `directCalls` are already nested in
 * `options`, while the employee settings sit next to the `id`. The keys passed to `toGroups` set
 * the order of the groups, and their values are the group names. A new group therefore needs an
 * entry there as well as columns with its `groupId`. The table is the only available mode, so
 * `chartGroups` is empty, and there are no `breakdowns`.
 */
export const callLogProfile: ReportProfile = {
  id: LogReportId.callLog,
  name: 'Call log',
  source: LogReportId.callLog,
  availableModes: ['table'],
  defaultMode: 'table',
  export: ['csv'],
  reportStructure: {
    filters: [
      { id: 'date', options: { defaultPreset: DEFAULT_PERIOD_ID, presets: reportDatePresets } },
      { id: 'search', acceptableProperties: ['vtt', 'traceId', 'client', 'note'] },
      { id: 'directions', hideCampaignAndInternalOptions: false },
      { id: 'results' },
      { id: 'media' },
      { id: 'business-number', allowed: 'call' },
      {
        id: 'employee',
        hideNoEmployeeOption: false,
        showAnyPhoneOption: true,
        showGvmOption: true,
        noEmployeeCustomDesc:
          'Calls hung up during greetings or voice menus, resulting in no assigned call owner or employee participation',
        anyPhoneDesc:
          'Calls routed to the <i>Call any phone number</i> option in the Call flow section',
        gvmDesc:
          'Calls routed to the general voicemail box through the <i>Leave voicemail</i> or <i>Call to group</i> options in the Call flow section',
        availableForRole: 'supervisor',
      },
      { id: 'workgroups', options: { directCalls: true } },
      { id: 'campaigns' },
      { id: 'system-dispositions' },
      { id: 'agent-dispositions' },
    ],
    groups: toGroups(columns, {
      essentials: 'Essentials',
      'contact-information': 'Contact information',
      'employee-information': 'Employee information',
      'media-and-note': 'Media and note',
      dispositions: 'Dispositions',
      'call-metrics': 'Call metrics',
      'technical-details': 'Technical details',
    }),
    columns: toColumns(columns),
    chartGroups: [],
  },
};
