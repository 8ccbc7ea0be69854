import type {
  AccessAvailability,
  AttachmentType,
  CallAction,
  CallState,
  CallStatus,
  RequestDirection,
  RequestType,
} from '../interactions/request.model';
import type { RequestCampaign } from './communication-request.model';

/** One entry of the conversation as the thread shows it. */
export type CommunicationItem = {
  requestGuid: string;
  type?: RequestType;
  direction: RequestDirection;
  isVoicemail: boolean;
  isUnread: boolean;
  /** ISO text. */
  time: string;
  /** Of calls only. */
  callState?: CallState;
  realtimeCallStatus?: CallStatus;
  partyFrom: CommunicationParty;
  partyTo: CommunicationParty;
  /** "hh:mm:ss" */
  durationString?: string;
  callRecord?: CommunicationCallRecord;
  /** Who accepted the call or deleted the voicemail, as `action` says. */
  actors?: CommunicationActor[];
  action?: CallAction;
  note?: { text: string; userName?: string; userAvatarUrl?: string; editDate?: string };
  messageText?: string[];
  attachments: CommunicationAttachment[];
  campaign?: RequestCampaign;
  businessNumbersCount?: number;
  clientNumbersCount?: number;
  availability: AccessAvailability;
};

export type CommunicationParty = {
  isClient: boolean;
  isMe: boolean;
  name?: string;
  number?: string;
  avatarUrl?: string;
  /** Of the business number used. */
  label?: string;
  /** Position of the client's number among the contact's phones, from 1 on. */
  numberIndex?: number;
};

export type CommunicationActor = {
  isClient: boolean;
  name: string;
  avatarUrl?: string;
  /** The one that is shown when there are several. */
  isMain?: boolean;
};

export type CommunicationCallRecord = DeletedVoicemail | PlayableRecord;
export type DeletedVoicemail = { voicemailDeleted: Date };
export type PlayableRecord = {
  new: boolean;
  voicemail: boolean;
  transcription?: string;
  url: string;
  durationSeconds: number;
};

export type CommunicationAttachment = {
  type: AttachmentType;
  fileName: string;
  fileUrl: string;
  fileSizeBytes: number;
  isExpired: boolean;
};
