import type { IsoText } from '@core/utils/iso-text.model';
import type { CallStatus } from '../interactions/request.model';
import { getFullUserName } from '../users/user-rules.model';
import type { User } from '../users/user.model';

export type CommunicationRequestType =
  | 'unspecified'
  | 'call'
  | 'voiceMail'
  | 'message'
  | 'messageThread'
  | 'contactForm'
  | 'task'
  | 'callbackRequest';

export type RequestOrigin = 'inbound' | 'outbound' | 'callback' | 'internal' | 'outcamp';

export type CommunicationRequestState =
  'missed' | 'connected' | 'voiceMail' | 'dropped' | 'noAnswer' | 'scheduled';

export type WorkflowState = 'open' | 'resolved';
export type CallerKind = 'vip' | 'blocked' | 'default';
export type ClientType = 'phoneNumber' | 'widget';
export type PartyType =
  | 'user'
  | 'multiple'
  | 'externalNumber'
  | 'unnamedGroup'
  | 'namedGroup'
  | 'queue'
  | 'callbackQueue'
  | 'voiceMailBox';
export type AgentRole = 'notDialed' | 'callOwner' | 'consultant';

/** A call or message in the history with a client or colleague. */
export type CommunicationRequest = {
  requestGuid: string;
  type?: CommunicationRequestType;
  origin: RequestOrigin;
  state?: CommunicationRequestState;
  /** The history is sorted by this time. */
  created: IsoText;
  respondedAt?: IsoText;
  read: boolean;
  favorite: boolean;
  tags?: unknown[];
  wfstate?: { state: WorkflowState };
  /** The user who owns the call or message. */
  agent?: RequestAgent;
  /** The participants. In an internal call, the caller comes first. */
  users?: RequestAgent[];
  client?: RequestClient;
  businessNumber?: { number: string; label?: string };
  /**
   * How many business numbers the user has. If there is only one, the history doesn't show which
   * business number was called or messaged.
   */
  businessNumbersCount?: number;
  campaign?: RequestCampaign;
  /** "hh:mm:ss" */
  duration?: string;
  recording?: { link?: string; duration?: string };
  voicemail?: RequestVoicemail;
  /** The text of the message, or the transcript of the call. */
  textModel?: { text?: string; availability?: RequestAvailability };
  attachments?: RequestAttachment[];
  /** A note that the user or a colleague has written about the call or message. */
  comment?: string;
  realtimeCallStatus?: CallStatus;
  /** Whether the user may see the text, files and recording. */
  availability?: RequestAvailability;
};

export type RequestAvailability = 'available' | 'notAvailable';

export type RequestAgent = {
  /** The guid of a user or of the general voicemail box. */
  id?: string;
  name?: string;
  email?: string;
  extension?: string;
  /** The user's first phone number. */
  forwardingNumber?: string;
  phone?: string;
  /** A `UserRole`, or the id of a custom role. */
  role?: string;
  agentRole?: AgentRole;
  type?: PartyType;
};

export type RequestClient = {
  /** The client's phone number, or the address of a website visitor. */
  address?: string;
  callerKind?: CallerKind;
  type?: ClientType;
  widgetName?: string;
};

export type RequestCampaign = {
  id: string;
  agentDispositionId?: string;
  systemDispositionId?: string;
};

export type RequestVoicemail = {
  recording?: { link?: string };
  /** "hh:mm:ss" */
  duration?: string;
  text?: string;
  /** Set once the voicemail has been deleted. */
  removedByUserGuid?: string;
  whoRemovedName?: string;
  whenRemoved?: IsoText;
};

export type RequestAttachment = {
  isImage: boolean;
  fileName: string;
  link: string;
  /** In bytes. */
  fileSize: number;
  isStorageExpired: boolean;
};

/** A `CommunicationRequest` as the backend sends it. Only the format of `campaign` differs. */
export type CommunicationApiRequest = Omit<CommunicationRequest, 'campaign'> & {
  campaign?: {
    campaignId: string;
    agentDisposition?: { agentDispositionId?: string };
    systemDisposition?: { systemDispositionId?: string };
  };
};

/**
 * After a note has been deleted, the response doesn't contain the field `comment`. Without this
 * default, the store would keep the deleted note.
 */
const defaultsOfOmittedFields = { comment: undefined };

export function mapRequestFromApi(record: CommunicationApiRequest): CommunicationRequest {
  const { campaign } = record;
  return {
    ...defaultsOfOmittedFields,
    ...record,
    campaign: campaign && {
      id: campaign.campaignId,
      agentDispositionId: campaign.agentDisposition?.agentDispositionId,
      systemDispositionId: campaign.systemDisposition?.systemDispositionId,
    },
  };
}

export function mapRequestAgent(user: User): RequestAgent {
  return {
    id: user.userGuid,
    name: getFullUserName(user),
    email: user.email,
    extension: user.extension ?? '',
    forwardingNumber: user.phones[0],
    role: user.role,
    agentRole: 'callOwner',
    type: 'user',
  };
}

/**
 * Sorts the oldest request first. Parses the times instead of comparing them as text, because their
 * formats differ.
 */
export function compareByCreated(a: CommunicationRequest, b: CommunicationRequest): number {
  return Date.parse(a.created) - Date.parse(b.created);
}
