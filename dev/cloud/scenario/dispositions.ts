/** One of the predefined results of a dialer call. */
export type SystemDisposition = {
  id: number;
  name: string;
  /** The name in the call log. */
  logName: string;
  /** False if the client was never called, for example because the agent was busy. */
  isDialed: boolean;
  /** Whether campaigns can choose if and when the dialer calls the client again. */
  isConfigurable: boolean;
  /** Whether, by default, campaigns stop calling the client after this disposition. */
  isFinal: boolean;
};

const define = (
  id: number,
  name: string,
  logName: string,
  differences: Partial<SystemDisposition> = {},
): SystemDisposition => ({
  id,
  name,
  logName,
  isDialed: true,
  isConfigurable: false,
  isFinal: false,
  ...differences,
});
const undialed = { isDialed: false };
const configurable = { isConfigurable: true };

export const dispositions = {
  noAgentRoute: define(0, 'No agent route', 'NONE', undialed),
  callToSelf: define(1, 'Call to self', 'CALL_TO_SELF', undialed),
  agentDidNotAnswer: define(2, 'Agent did not answer', 'AGENT_NO_RESPONSE', undialed),
  agentBusy: define(3, 'Agent busy', 'AGENT_BUSY', undialed),
  agentInDoNotDisturb: define(4, 'Agent in do-not-disturb', 'AGENT_DND', undialed),
  agentDoesNotExist: define(5, 'Agent does not exist', 'AGENT_UNREACHABLE', undialed),
  insufficientFunds: define(6, 'Insufficient funds', 'INSUFFICIENT_FUNDS', undialed),
  invalidNumber: define(7, 'Invalid number', 'WRONG_NUMBER', { ...configurable, isFinal: true }),
  serverError: define(8, 'Server error', 'SERVER_FAILURE', undialed),
  timedOut: define(9, 'Timed out', 'TOO_LONG_CONVERSATION'),
  accessDenied: define(11, 'Access denied', 'ACCESS_DENIED', undialed),
  noAnswer: define(12, 'No answer', 'CLIENT_NO_RESPONSE', configurable),
  busy: define(13, 'Busy', 'CLIENT_BUSY', configurable),
  abandonedByAgent: define(14, 'Abandoned by agent', 'AGENT_ABANDONED', configurable),
  declinedByAgent: define(15, 'Declined by agent', 'AGENT_DECLINED', undialed),
  abandonedInQueue: define(16, 'Abandoned in queue', 'ABANDONED_QUEUE'),
  callbackRequested: define(17, 'Callback requested', 'CALLBACK_REQUESTED'),
  connected: define(18, 'Connected', 'NORMAL'),
  onDoNotCallList: define(19, 'Blocked by do-not-call list', 'BLOCKED_BY_DNC', undialed),
  onNationalList: define(20, 'Blocked by national do-not-call list', 'BLOCKED_BY_FDNC', undialed),
  abandonedByContact: define(21, 'Abandoned by contact', 'CLIENT_ABANDONED', configurable),
  droppedByContact: define(22, 'Dropped by contact', 'DROPPED_BY_CONTACT'),
  handledByAgent: define(23, 'Handled by agent', 'HANDLED_BY_CALLED_UA'),
  answeringMachine: define(24, 'Answering machine', 'ANSWERING_MACHINE', configurable),
  blockedAsSpam: define(26, 'Blocked as spam', 'ANTISPAM_BLOCKED', configurable),
} satisfies Record<string, SystemDisposition>;

/** All system dispositions, sorted by id. */
export const systemDispositions = Object.values(dispositions);

/** The keys are the ids as strings, as in campaign calls. */
export const dispositionsById = new Map(
  systemDispositions.map((disposition) => [String(disposition.id), disposition]),
);
