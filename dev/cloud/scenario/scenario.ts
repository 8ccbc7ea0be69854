import { type EventEmitter } from 'node:events';

/** Everything the service knows. REST, realtime and telephony read and change this one state. */
export type Scenario = {
  events: EventEmitter<ScenarioEvents>;
  tenant: Tenant;
  /** By guid, deleted users included. */
  users: Map<string, User>;
  /** By id. */
  roles: Map<string, Role>;
  /** By number, "+15125550100". */
  numbers: Map<string, BusinessNumber>;
  /** By SIP user name; each user has one. */
  lines: Map<string, Line>;
  /** By request guid, from ringing to years old. Change them through `putCall`. */
  calls: Map<string, Call>;
  telephony: Telephony;
};

export type ScenarioEvents = {
  /** The whole state was exchanged; what was derived from it is void. */
  replaced: [];
  call: [call: Call, event: CallEvent];
  /** The user's rights are others now. */
  rights: [user: User];
  users: [change: { created?: User[]; updated?: User[]; deleted?: User[] }];
};

export type Tenant = {
  id: string;
  idx: number;
  accountName: string;
  plan: string;
  createdAt: Date;
};

export type User = {
  id: number;
  guid: string;
  /** Also the login. */
  email: string;
  password: string;
  hasTwoFactor: boolean;
  firstName: string;
  lastName: string;
  extension: string;
  /** Forwarding numbers. */
  phones: string[];
  roleId: string;
  /** The business numbers that the user may call and text from. */
  access: NumberAccess;
  /** IANA name. */
  timezone: string;
  /** File name of the ring tone. */
  ringtone: string;
  /** 0 for none to do; 1, 2 and 3 for no step, the first and all steps done. */
  onboardingState: number;
  createdAt: Date;
  lastLogin: Date | null;
  isDeleted: boolean;
};

export type NumberAccess = { all: boolean; calls: string[]; messages: string[] };

export type BusinessNumber = {
  number: string;
  label: string;
  isTollFree: boolean;
  /** Text messages can be sent from it. */
  isMessaging: boolean;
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

export type CallOrigin = 'incoming' | 'outgoing' | 'internal' | 'callback' | 'outcamp';
export type CallState = 'queued' | 'dialing' | 'connected' | 'hold' | 'voiceMail' | 'completed';
/** What happened to the call, as the realtime event tells it. */
export type CallEvent =
  | 'initial'
  | 'dialing'
  | 'connected'
  | 'hold'
  | 'unhold'
  | 'transfer'
  | 'completed'
  | 'supervisorsChanged';

export type Call = {
  guid: string;
  origin: CallOrigin;
  state: CallState;
  startedAt: Date;
  answeredAt: Date | null;
  endedAt: Date | null;
  /** Since when the client waits in a queue. */
  waitingSince: Date | null;
  /** Empty for internal calls. */
  clientNumber: string;
  businessNumber: string;
  /** The owner first; for an internal call the caller. */
  agents: CallAgent[];
  supervisors: { guid: string; mode: SupervisionMode }[];
  campaignId: string | null;
  agentDispositionId: string | null;
};

export type CallAgent = { guid: string; wasConnected: boolean; hasLeft: boolean };
export type SupervisionMode = 'Spy' | 'Whisper' | 'BargeIn' | 'Intercept';

/** Permissions as the service keeps and sends them. */
export type Role = {
  id: string;
  name: string;
  isDefault: boolean;
  callflows: string[];
  supervisorWorkplace: string[];
  calls: { scope: string; numbers: string[] };
  media: string[];
  interactions: string[];
  reports: string[];
  campaigns: string[];
  lists: string[];
  businessNumbers: string[];
  profile: string[];
  users: { forRoles: string[]; operations: string[] };
  groups: string[];
  roles: string[];
  statuses: string[];
  apiIntegration: string[];
  crmIntegrations: string[];
  contacts: string[];
  account: string[];
};

/** Stores a new or changed call and tells everyone. */
export function putCall(scenario: Scenario, call: Call, event: CallEvent): void {
  scenario.calls.set(call.guid, call);
  scenario.events.emit('call', call, event);
}

/** Exchanges the content and keeps the object, which others hold. */
export function replaceScenario(scenario: Scenario, next: Scenario): void {
  const { events, telephony } = scenario;
  Object.assign(scenario, next, { events, telephony });
  events.emit('replaced');
}

export function findUser({ users }: Scenario, isWanted: (user: User) => boolean): User | undefined {
  return [...users.values()].find((user) => !user.isDeleted && isWanted(user));
}
