import type { IsoText } from '@core/utils/iso-text.model';
import type { DateTime } from 'luxon';
import type { SystemDispositionId } from '../dispositions/disposition.model';
import type { CallState, RequestDirection } from '../interactions/request.model';

/** The value of a cell, and the additional data that is needed to show it. */
export type ValueWithContext<Self, Context> = { readonly self: Self; readonly context: Context };

export const withContext = <Self, Context>(
  value: Self,
  context: Context,
): ValueWithContext<Self, Context> => ({ self: value, context });

export type ParticipantRole =
  'CONSULTANT' | 'MERGED' | 'NOT_DIALED' | 'OWNER' | 'TRANSFER_RECEIVER' | 'VOICE_MAIL_RECEIVER';

/** How the call to a participant ended. */
export type ParticipantCallStatus =
  | 'CONNECTED'
  | 'AGENT_NO_RESPONSE'
  | 'AGENT_DECLINED'
  | 'AGENT_DND'
  | 'AGENT_BUSY'
  | 'CONTACT_ABANDONED'
  | 'ACCESS_DENIED'
  | 'CONVERSATION_TIMED_OUT'
  | 'SERVER_ERROR'
  | 'INSUFFICIENT_FUNDS'
  | 'AGENT_NONEXISTENT'
  | 'OTHER';

export type ReportParticipant = {
  /** The guid of the user. Empty for people outside the company. */
  id: string;
  role: ParticipantRole;
  phone?: string;
  callStatus: ParticipantCallStatus;
};

/** A recorded call or a voicemail. */
export type CallRecordValue = {
  voicemail: boolean;
  /** The id or URL of the recording. Empty if there is nothing to play. */
  url: string;
  durationSeconds?: number;
  transcription?: string;
  voicemailDeleted?: IsoText;
  voiceMailDeleteByName?: string;
  voiceMailDeleteByGuid?: string;
};

/** Call data that is shown with a recording, and the ids for opening the conversation. */
export type CallRecordContext = {
  callStart: LogCellValues['dateTime'];
  direction: LogCellValues['callDirection'];
  owner: LogCellValues['employee'];
  participants: LogCellValues['participants'];
  requestGuid: CallTraceId;
  contact: LogCellValues['client'];
};

export type CallTraceId = ValueWithContext<string, { telephonyId?: string }>;
export type AgentDispositionValue = ValueWithContext<string | null, { campaignId: string }>;
export type WorkgroupValue = { name: string; guid: string };
export type NoteValue = { text: string };
export type MessageValue = { text: string | null; contact?: string; requestGuid: string };

export type ReportAttachment = {
  fileName: string;
  size: number;
  /** The file extension in lower case. */
  type: string;
  isImage: boolean;
};
export type AttachmentsValue = {
  requestGuid: string;
  clientAdress?: string;
  /** The total size of the files in bytes. */
  size: number;
  filesTitle?: string;
  /** Whether all files are images. */
  isImage: boolean;
  items: ReportAttachment[];
};

/** The types of the cells in the logs, by column type. */
export type LogCellValues = {
  dateTime: DateTime;
  callDirection: RequestDirection;
  callResult: ValueWithContext<CallState, { isCampaign: boolean }>;
  /** A phone number, or the guid of a colleague in an internal call. */
  client: string | undefined;
  /** The guid of a user, or an external phone number. */
  employee: string | null;
  participants: ReportParticipant[];
  businessNumber: string | undefined;
  recording: ValueWithContext<CallRecordValue, CallRecordContext> | undefined;
  note: NoteValue | null;
  queue: WorkgroupValue | undefined;
  /** A string in the message log, because messages have no id from the telephony platform. */
  traceId: CallTraceId | string;
  campaign: string | null;
  disposition: SystemDispositionId | AgentDispositionValue | undefined;
  /** In seconds. */
  duration: number | undefined;
  number: number;
  attachments: AttachmentsValue | null;
  message: MessageValue;
};
export type LogCell = LogCellValues[keyof LogCellValues];
