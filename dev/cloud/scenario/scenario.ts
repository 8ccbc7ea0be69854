import { type EventEmitter } from 'node:events';
import { type Dialer } from './campaigns.ts';
import { type Contact, type ContactBook } from './contacts.ts';
import { type Communication, type CommunicationEvent, type Journal } from './journal.ts';
import { type Role } from './roles.ts';
import { type Statuses } from './statuses.ts';
import { type User } from './users.ts';

/** The entire state of the service, shared by REST, realtime and telephony. */
export type Scenario = {
  events: EventEmitter<ScenarioEvents>;
  tenant: Tenant;
  settings: Settings;
  /** The keys are guids. Deleted users are included. */
  users: Map<string, User>;
  /** The keys are role ids. */
  roles: Map<string, Role>;
  workgroups: Workgroup[];
  /** The keys are numbers like "+15125550100". */
  numbers: Map<string, BusinessNumber>;
  /** The keys are SIP user names. Each user has one line. */
  lines: Map<string, Line>;
  contacts: ContactBook;
  /** Add live calls and messages through `recordCommunication`, which also emits an event. */
  journal: Journal;
  /** The cloud refuses to send messages until this time. */
  messagesLimitedUntil: Date;
  statuses: Statuses;
  dialer: Dialer;
  /**
   * The names of permanently deleted campaigns and workgroups, by guid. Reports need them for old
   * calls.
   */
  formerNames: Map<string, string>;
  /** The managers who are impersonating a user. The keys are the impersonated users' guids. */
  impersonators: Map<string, Manager>;
  /** The users whose pages must reload the next time they check the login. */
  pendingReloads: Set<string>;
  telephony: Telephony;
};

export type ScenarioEvents = {
  /** Emitted when all data has been replaced, so that anything computed from it is stale. */
  replaced: [];
  communication: [entry: Communication, event: CommunicationEvent];
  contacts: [change: ContactsChange];
  users: [change: UsersChange];
  /** Emitted when a user's rights have changed. */
  rights: [userGuid: string];
  statuses: [userGuids: string[]];
  statusCatalog: [];
  /** Emitted when the cloud starts to refuse messages. */
  messagesLimited: [until: Date];
};

export type ContactsChange = {
  created?: Contact[];
  updated?: Contact[];
  deleted?: Contact[];
  isImport?: boolean;
};
export type UsersChange = { created?: User[]; updated?: User[]; deleted?: User[] };

export type Tenant = {
  id: string;
  idx: number;
  accountName: string;
  plan: string;
  createdAt: Date;
};

/** Settings in the configuration document that tests can change. */
export type Settings = {
  isEmergencyAddressRequired: boolean;
  /** What happens to unanswered calls. 0: disconnect, 1: hold, 2: voicemail, 3: keep waiting. */
  noAnswerAction: 0 | 1 | 2 | 3;
  /** If set, the page shows that this manager is impersonating the user. */
  manager: Manager | null;
  /** The largest number of members in one bulk operation. */
  userOperationSizeLimit: number;
  /** Whether calls may be forwarded to numbers outside country code 1. */
  allowsInternationalCalls: boolean;
};

export type Manager = {
  /** The id of one of the company's roles, or "SuperAdmin", "ResellerAdmin" or "ResellerUser". */
  managerRole: string;
  managerUserId: string;
  managerName: string;
};

export type Workgroup = { id: number; guid: string; name: string; memberGuids: string[] };

export type BusinessNumber = {
  number: string;
  label: string;
  isTollFree: boolean;
  /** Whether text messages can be sent from the number. */
  isMessaging: boolean;
  /** Whether text messages from the number can have attachments. */
  isMms: boolean;
  /** Null while the number is in use. */
  deletedAt: Date | null;
};

export type Line = { sipUser: string; sipPassword: string; userGuid: string };

/** The telephone platform writes its addresses here when it starts. */
export type Telephony = {
  id: string;
  nodeId: string;
  /** "host:port" of each SIP proxy, reached over wss. */
  proxies: string[];
};

/** Returns the name of an existing or deleted workgroup. For null, returns an empty string. */
export const nameWorkgroup = ({ workgroups, formerNames }: Scenario, guid: string | null): string =>
  workgroups.find((group) => group.guid === guid)?.name ?? formerNames.get(guid ?? '') ?? '';

export const impersonatorOf = (
  { settings, impersonators }: Scenario,
  { guid }: User,
): Manager | null => impersonators.get(guid) ?? settings.manager;

/** Replaces the scenario's data in place, because other parts of the cloud refer to the object. */
export function replaceScenario(scenario: Scenario, next: Scenario): void {
  const { events, telephony } = scenario;
  Object.assign(scenario, next, { events, telephony });
  events.emit('replaced');
}

/** Stores a call or message, and emits an event. Unknown numbers get an automatic contact. */
export function recordCommunication(
  scenario: Scenario,
  entry: Communication,
  event: CommunicationEvent,
): void {
  const { journal, contacts, events } = scenario;
  journal.put(entry);
  if (entry.clientNumber !== '') {
    const contact = contacts.findByPhone(entry.clientNumber);
    const now = new Date();
    contacts.put(
      contact
        ? { ...contact, changedAt: now }
        : createAutomaticContact(scenario, entry.clientNumber, now),
    );
  }
  events.emit('communication', entry, event);
}

export function createAutomaticContact({ contacts }: Scenario, phone: string, at: Date): Contact {
  const id = contacts.nextId();
  return {
    id,
    firstName: '',
    lastName: '',
    comment: null,
    channels: [{ id: `${id}-1`, phone, labels: [] }],
    isAutomatic: true,
    externalContacts: [],
    createdAt: at,
    changedAt: at,
    isDeleted: false,
    importTag: null,
  };
}
