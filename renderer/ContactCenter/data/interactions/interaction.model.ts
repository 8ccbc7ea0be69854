import type { CrmSystem } from '@core/config/crm-system.model';
import type { IsoText } from '@core/utils/iso-text.model';
import type { SystemDispositionId } from '../dispositions/disposition.model';
import type { User } from '../users/user.model';
import type {
  AttachmentType,
  CallState,
  CallStatus,
  RequestDirection,
  RequestType,
} from './request.model';

/**
 * Increase this number when the fields of `Interaction` change, so that clients cached in the old
 * format are discarded.
 */
export const INTERACTION_MODEL_VERSION = 2;

/**
 * Someone the user communicates with: a saved client, a colleague, or the owner of an unsaved phone
 * number. Of the fields of `User`, clients only have `first_name` and `last_name`.
 */
export type Interaction = Partial<Omit<User, 'id'>> &
  LastRequest & {
    id: string;
    created?: Date;
    avatar?: string;
    comment?: string;
    channels?: InteractionChannel[];
    /** Whether the contact was created automatically for an unsaved phone number. */
    isAutomatic?: boolean;
    /** The full name. Only set for colleagues. */
    displayName?: string;
    hasExternalContacts?: boolean;
    /** The name in the contact's latest CRM record. */
    externalName?: string;
    externalContacts?: ExternalContact[];
    /** The message that the user has typed but not sent. */
    draft?: InteractionDraft;
  };

/** The last call or message with a client or colleague. */
export type LastRequest = {
  requestGuid?: string;
  lastRequestType?: RequestType;
  lastRequestDirection?: RequestDirection;
  lastRequestTime?: Date;
  /** Whether `lastRequestTime` comes from the backend's clock, not from this computer's. */
  hasServiceTime?: boolean;
  lastCallState?: CallState;
  lastCallRealtimeStatus?: CallStatus;
  lastMessageAttachmentType?: AttachmentType;
  /** The text, the file count and the file name are only set if `accessedByCurrentUser` is true. */
  lastMessageText?: string;
  lastMessageAttachmentCount?: number;
  /** The name of the first attached file. */
  lastMessageAttachmentName?: string;
  isLastRequestRead?: boolean;
  /** The client's phone number, or the address of a website visitor. */
  lastInteractedNumber?: string;
  businessNumber?: string;
  campaign?: { id: string; agentDispositionId?: string };
  systemDispositionId?: SystemDispositionId;
  unanswered?: boolean;
  accessedByCurrentUser?: boolean;
  hasConnectedUsers?: boolean;
  isVoicemail?: boolean;
  isInternal?: boolean;
  isWidget?: boolean;
  widgetAddress?: string;
  /** When each user last called or messaged this client or colleague, by user guid. */
  recentAgents?: Record<string, IsoText>;
  /** The time of the request or realtime event that provided this data (`performance.now()`). */
  informationTime?: number;
};

/** Contains either a phone number or an e-mail address. */
export type InteractionChannel = {
  channelId?: string;
  /** Whether messages to the client are sent to this number. */
  active?: boolean;
  phone?: string;
  email?: string;
  labels?: unknown;
};

export type ExternalContact = {
  system: CrmSystem;
  systemDisplayName: string;
  fullName: string;
  link?: string;
  integrationCommitedDate?: Date;
};

export type InteractionDraft = {
  message: string;
  date: Date;
  /** The client's number that the message will be sent to. */
  number: string;
};
