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

/** Raise it when the fields change: cached clients of another version are dropped. */
export const INTERACTION_MODEL_VERSION = 2;

/**
 * One party that the user communicates with: a saved client, a colleague (with the fields of the
 * user record), or a number that nobody has saved.
 */
export type Interaction = Partial<Omit<User, 'id'>> &
  LastRequest & {
    id: string;
    created?: Date;
    avatar?: string;
    comment?: string;
    channels?: InteractionChannel[];
    /** Whether the contact stands for a number that nobody has saved. */
    isAutomatic?: boolean;
    /** A colleague's full name. */
    displayName?: string;
    hasExternalContacts?: boolean;
    /** Name of the outside contact that was resolved last. */
    externalName?: string;
    externalContacts?: ExternalContact[];
    /** The unsent message to this party. */
    draft?: InteractionDraft;
  };

/** The last call or message with a party. */
export type LastRequest = {
  requestGuid?: string;
  lastRequestType?: RequestType;
  lastRequestDirection?: RequestDirection;
  lastRequestTime?: Date;
  /** Whether `lastRequestTime` comes from the service, and not from this computer's clock. */
  hasServiceTime?: boolean;
  lastCallState?: CallState;
  lastCallRealtimeStatus?: CallStatus;
  /** The text and the details of the attachments are only set if `accessedByCurrentUser`. */
  lastMessageText?: string;
  lastMessageAttachmentType?: AttachmentType;
  lastMessageAttachmentCount?: number;
  lastMessageAttachmentName?: string;
  isLastRequestRead?: boolean;
  /** The client's address. */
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
  /** When each user last took part, by user guid. */
  recentAgents?: Record<string, IsoText>;
  /** The time of this information, by `performance.now()`. */
  toldAt?: number;
};

/** A number or an e-mail address; one that the backend does not know yet has no id. */
export type InteractionChannel = {
  channelId?: string;
  /** Whether messages go to this number. */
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
  /** The client's number to which the message is to be sent. */
  number: string;
};
