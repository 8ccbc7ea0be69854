import type { RequestEventRecord } from '@core/realtime/interaction-event.model';

/** A contact or colleague in the backend's format. */
export type ContactApiModel = {
  contactId?: string;
  /** Only set for colleagues. */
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
  /** Only exists if the contact is also in an external CRM system, but may be null. */
  latestResolvedExternalContact?: { fullName?: string } | null;
  resolvedExternalContacts?: {
    system: string;
    fullName: string;
    link?: string;
    integrationCommitedDate?: string;
  }[];
  /** The last call or message with this contact. */
  actualInteraction?: RequestEventRecord;
};

export type ContactsAnswer = { data?: { contacts?: ContactApiModel[] } };

/** The contacts that a write operation has created, changed and deleted. */
export type ContactChangeSet = {
  createdContacts?: ContactApiModel[];
  updatedContacts?: ContactApiModel[];
  deletedContactIds?: string[];
};

export type ContactOperationAnswer = { data?: ContactChangeSet };
export type ChannelOperationAnswer = { data?: { contactOperationEvent?: ContactChangeSet } };
