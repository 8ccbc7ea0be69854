/*
 * Describes the payload that realtime subscribers receive when contacts or users are created,
 * updated or deleted. Only the two constant objects exist at run time. The other declarations are
 * erased, so nothing here validates incoming data.
 */
import type { RequestEventRecord } from './interaction-event.model';

/**
 * The constant and the type share a name: `ContactEventType.CRUD` is the value 1, while the type
 * is the union of 1 and 2.
 */
export const ContactEventType = { CRUD: 1, Import: 2 } as const;
export type ContactEventType = (typeof ContactEventType)[keyof typeof ContactEventType];

export const ContactChannelType = { Unspecified: 0, PhoneNumber: 1, Email: 2 } as const;
export type ContactChannelType = (typeof ContactChannelType)[keyof typeof ContactChannelType];

/** The content of a "contact_operation_event". Each list may be absent. */
export type ContactOperationEvent = {
  eventType?: ContactEventType;
  createdContacts?: ContactEventContact[];
  updatedContacts?: ContactEventContact[];
  /**
   * Deletions carry only identifiers, not whole records.
   */
  deletedContactIds?: string[];
  createdUsers?: ContactEventUser[];
  updatedUsers?: ContactEventUser[];
  deletedUserGuids?: string[];
};

export type ContactEventContact = {
  ContactId: string;
  Name?: string;
  Surname?: string;
  Comment?: string;
  ContactRecords?: ContactEventChannel[];
  isAutomatic?: boolean;
  /** The contact's last request. */
  actualInteraction?: RequestEventRecord;
};

export type ContactEventChannel = {
  /**
   * `Unspecified` is 0 and therefore falsy, so a plain truthiness test would treat it as absent.
   */
  Type: ContactChannelType;
  RecordId: string;
  /** The phone number or the e-mail address. */
  Value: string;
  /**
   * Must be narrowed before use, because its shape isn't declared.
   */
  Labels?: unknown;
};

export type ContactEventUser = {
  Id: number;
  UserGuid: string;
  Login: string;
  Email: string;
  FirstName: string;
  LastName: string;
  Extension?: string;
  Phones: string[];
  Role: string;
  RoleName?: string;
  TimezoneId: string;
  AvatarUrl?: string;
  LastLogin?: string;
  IsSupervisor: boolean;
  DisableSelfResetPassword: boolean;
  ManagerResetsPasswordMode: string;
};
