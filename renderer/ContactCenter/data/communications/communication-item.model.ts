import type { IsoText } from '@core/utils/iso-text.model';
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

/** A call or message in the history, with names, avatars and texts ready for display. */
export type CommunicationItem = {
  requestGuid: string;
  type?: RequestType;
  direction: RequestDirection;
  isVoicemail: boolean;
  isUnread: boolean;
  time: IsoText;
  callState?: CallState;
  realtimeCallStatus?: CallStatus;
  partyFrom: CommunicationParty;
  partyTo: CommunicationParty;
  /** "hh:mm:ss" */
  durationString?: string;
  callRecord?: CommunicationCallRecord;
  /** The people who accepted the call or deleted the voicemail, depending on `action`. */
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
  /** The label of the business number. */
  label?: string;
  /** The position of the client's number among the contact's phone numbers, starting at 1. */
  numberIndex?: number;
};

export type CommunicationActor = {
  isClient: boolean;
  name: string;
  avatarUrl?: string;
  /** Whether to show this person if there is only space for one of the actors. */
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
