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

/** One call or message of the history with a client or colleague. */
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
  /** The user who owns the request. */
  agent?: RequestAgent;
  /** The users who take part. The caller of an internal call comes first. */
  users?: RequestAgent[];
  client?: RequestClient;
  businessNumber?: { number: string; label?: string };
  /**
   * The number of business numbers that the user has. The thread shows the number of a request only
   * if there are several.
   */
  businessNumbersCount?: number;
  campaign?: RequestCampaign;
  /** "hh:mm:ss" */
  duration?: string;
  recording?: { link?: string; duration?: string };
  voicemail?: RequestVoicemail;
  /** The message, or the transcription of a call. */
  textModel?: { text?: string; availability?: RequestAvailability };
  attachments?: RequestAttachment[];
  /** The note that users have written about the request. */
  comment?: string;
  realtimeCallStatus?: CallStatus;
  /** Whether the user may see the text, the files and the recording. */
  availability?: RequestAvailability;
};

export type RequestAvailability = 'available' | 'notAvailable';

export type RequestAgent = {
  /** A user's guid, or that of the general voicemail box. */
  id?: string;
  name?: string;
  email?: string;
  extension?: string;
  /** The user's first phone. */
  forwardingNumber?: string;
  phone?: string;
  /** A `UserRole`, or the id of a custom role. */
  role?: string;
  agentRole?: AgentRole;
  type?: PartyType;
};

export type RequestClient = {
  /** The client's number, or the address of a web-site visitor. */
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
  /** Set after the voicemail was deleted. */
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

/** The request as the backend sends it. Only the campaign has another format. */
export type CommunicationApiRequest = Omit<CommunicationRequest, 'campaign'> & {
  campaign?: {
    campaignId: string;
    agentDisposition?: { agentDispositionId?: string };
    systemDisposition?: { systemDispositionId?: string };
  };
};

export function mapRequestFromApi(record: CommunicationApiRequest): CommunicationRequest {
  const { campaign, comment } = record;
  return {
    ...record,
    comment, // The service omits a deleted note, so undefined must replace the loaded one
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

/** Sorts the oldest first. Parses the times, because their format depends on the source. */
export function compareByCreated(a: CommunicationRequest, b: CommunicationRequest): number {
  return Date.parse(a.created) - Date.parse(b.created);
}
