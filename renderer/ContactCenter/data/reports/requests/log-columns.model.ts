/*
 * Works out which fields the request log has to return for the columns of a call or message
 * report. Constant tables map column ids to dotted paths, and `listFields` turns a list of column
 * ids into one flat list of such paths, with a few more for an exported file. The entry for call
 * recordings is put together from the paths of other columns, so a change to one of those also
 * changes what is fetched for recordings.
 */
import type { CallLogColumnId } from '../profiles/call-log-profile.model';
import type { MessageLogColumnId } from '../profiles/message-log-profile.model';

/** Maps each column to the fields that it needs from the request log. */
type ColumnFields<Id extends string = string> = Readonly<Record<Id, readonly string[]>>;

/**
 * `callRecord` is excluded because its entry is derived from this table and is added in
 * `logColumns`. For the other column ids the type demands an entry, so a new id without fields
 * doesn't compile.
 */
const callLogFields: ColumnFields<Exclude<CallLogColumnId, 'callRecord'>> = {
  callStart: ['created'],
  callEnd: ['created', 'callInfo.duration'],
  direction: ['callInfo.origin'],
  result: ['callInfo.origin', 'callInfo.campaignId', 'flags.state'],
  // The contact is a colleague if the origin is "INTERNAL", otherwise a client.
  contact: ['client.address', 'callInfo.origin', 'agents.guid'],
  owner: ['callOwnerInfo.data', 'callOwnerInfo.resultType'],
  participants: [
    'callOwnerInfo.data',
    'callOwnerInfo.resultType',
    'agents.guid',
    'agents.wasConnected',
    'agents.role',
    'agents.phone',
    'agents.callStatus',
  ],
  businessNumber: ['callInfo.businessNumber'],
  note: ['comment'],
  campaign: ['callInfo.campaignId'],
  workgroup: ['callInfo.groups.name', 'callInfo.groups.groupGuid'],
  systemDisposition: ['callInfo.systemDisposition'],
  agentDisposition: [
    'callInfo.agentDisposition',
    'callInfo.campaignId',
    'callInfo.systemDisposition',
  ],
  total: ['callInfo.duration'],
  greetingsTimeInSec: ['statistics.greetingsTime'],
  handleTimeInSec: ['statistics.handleTime'],
  holdTimeInSec: ['statistics.holdTime'],
  previewTimeInSec: ['statistics.previewTime'],
  talkTimeInSec: ['statistics.talkTime'],
  waitTimeInSec: ['statistics.waitTime'],
  transferTimeInSec: ['statistics.transferWaitTime'],
  dialTimeInSec: ['statistics.dialTime'],
  requestGuid: ['requestGuid', 'callInfo.telephonyId'],
};
/**
 * `callRecord` gets these paths in addition to the ones of `recordContextColumns`.
 */
const recordFields = [
  'callInfo.recordingId',
  'callInfo.recordingDuration',
  'voiceMailInfo.removed',
  'voiceMailInfo.text',
  'voiceMailInfo.recordingId',
  'voiceMailInfo.duration',
  'voiceMailInfo.whoRemoved',
  'voiceMailInfo.whoRemovedId',
  'flags.state',
];
/** The columns whose values are needed to show a recording. */
const recordContextColumns = [
  'callStart',
  'direction',
  'owner',
  'participants',
  'requestGuid',
  'contact',
] as const;

const messageLogFields: ColumnFields<MessageLogColumnId> = {
  timeStamp: ['created'],
  direction: ['messageInfo.origin'],
  contact: ['client.address', 'messageInfo.origin', 'agents.guid'],
  employee: ['callOwnerInfo.data', 'callOwnerInfo.resultType'],
  businessNumber: ['messageInfo.businessNumber'],
  segments: ['messageInfo.numParts'],
  message: ['id', 'requestGuid', 'client.address', 'messageInfo.text'],
  attachments: [
    'id',
    'requestGuid',
    'client.address',
    'messageInfo.attachments.file',
    'messageInfo.attachments.size',
    'messageInfo.attachments.isNotSupportedFormat',
  ],
  note: ['comment'],
  requestGuid: ['requestGuid'],
};

/** Additional fields that are only needed in an exported file. */
const exportFields: ColumnFields = {
  owner: ['agents.name'],
  participants: ['agents.name'],
  employee: ['agents.name'],
  note: ['updated', 'updatedBy.name'],
} satisfies Partial<ColumnFields<CallLogColumnId | MessageLogColumnId>>;

/**
 * The entry for `callRecord` can contain a path more than once: `direction` and `contact` both
 * bring `callInfo.origin`. The `satisfies` check confirms that, together with the spread table, no
 * call column is left without fields.
 */
export const logColumns = {
  callLog: {
    ...callLogFields,
    callRecord: [
      ...recordFields,
      ...recordContextColumns.flatMap((column) => callLogFields[column]),
    ],
  },
  messageLog: messageLogFields,
} satisfies { callLog: ColumnFields<CallLogColumnId>; messageLog: ColumnFields };

/**
 * The paths follow the order of the column ids, and shared fields are repeated: `callStart` and
 * `callEnd` give `created`, `created`, `callInfo.duration`. Merging them is left to the code that
 * builds the query.
 */
export const listFields = (
  fields: ColumnFields,
  columnIds: readonly string[],
  { forExport = false } = {},
): string[] =>
  columnIds.flatMap((id) => {
    // The tables aren't interchangeable: `segments` exists for messages only, so asking for it
    // with the call fields throws instead of silently leaving a column empty.
    const paths = fields[id];
    if (!paths) throw new Error(`unknown column: "${id}"`);
    // For `note` an export gets `comment`, `updated` and `updatedBy.name`, but a page gets only
    // `comment`. Columns without an entry in `exportFields` get the same paths in both cases.
    return forExport ? [...paths, ...(exportFields[id] ?? [])] : paths;
  });
