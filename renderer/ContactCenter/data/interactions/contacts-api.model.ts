import type { RequestEventRecord } from '@core/realtime/interaction-event.model';

/** A contact or colleague as the backend answers it. */
export type ContactApiModel = {
  contactId?: string;
  /** Set for a colleague. */
  userGuid?: string;
  state?: 'deleted' | 'internal';
  created?: string;
  firstName?: string;
  lastName?: string;
  avatarUrl?: string;
  channels?: { channelId: string; phone?: string; email?: string; labels?: unknown }[];
  comment?: string;
  isAutomatic?: boolean;
  recentAgents?: Record<string, string>;
  /** Its presence means that an outside system knows the party, even when it is null. */
  latestResolvedExternalContact?: { fullName?: string } | null;
  resolvedExternalContacts?: {
    system: string;
    fullName: string;
    link?: string;
    integrationCommitedDate?: string;
  }[];
  /** The last request. */
  actualInteraction?: RequestEventRecord;
};

export type ContactsAnswer = { data?: { contacts?: ContactApiModel[] } };

/** What a write changed; each list may be absent. */
export type ContactChangeSet = {
  createdContacts?: ContactApiModel[];
  updatedContacts?: ContactApiModel[];
  deletedContactIds?: string[];
};

export type ContactOperationAnswer = { data?: ContactChangeSet };
export type ChannelOperationAnswer = { data?: { contactOperationEvent?: ContactChangeSet } };
