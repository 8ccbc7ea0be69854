import type { CrmSystem } from '@core/config/crm-system.model';
import type { SystemDispositionId } from '../dispositions/disposition.model';
import type { User } from '../users/user.model';
import type {
  AttachmentType,
  CallState,
  CallStatus,
  RequestDirection,
  RequestType,
} from './request.model';

/** To be raised when the fields change: clients of another version are not read from the cache. */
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
    /** Made for a number that nobody has saved. */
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
  /** Whether the service gave the time; until then it is that of this computer's clock. */
  hasServiceTime?: boolean;
  lastCallState?: CallState;
  lastCallRealtimeStatus?: CallStatus;
  /** The text, and the attachments' number and name, are there only when `accessedByCurrentUser`. */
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
  /** When each user last took part: user guid to ISO text. */
  recentAgents?: Record<string, string>;
  /** As of when this is known, by `performance.now()`. */
  toldAt?: number;
};

/** A number or an e-mail address; one that the backend does not know yet has no id. */
export type InteractionChannel = {
  channelId?: string;
  /** Chosen for messages. */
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
  /** The client's number that the message goes to. */
  number: string;
};
