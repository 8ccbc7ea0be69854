/*
 * Holds the texts that explain system dispositions in the reports, looked up by disposition id.
 * The table is partial: the compiler doesn't demand an entry for a new id, and a lookup can give
 * undefined, which callers have to handle. The style of the tooltip is kept apart from the texts
 * in one shared object, so a change to it affects the tooltips of all these dispositions at once.
 */
import { SystemDispositionId } from '../dispositions/disposition.model';

/**
 * One entry of the table below. The two required fields are plain display texts, while `subText`
 * is left out for a disposition that isn't tied to particular dialing modes. Code that shows an
 * entry therefore has to cope with a missing `subText`.
 */
export type SystemDispositionDescription = {
  /**
   * A compact label. "A." stands for the agent and "C." for the contact, which keeps similar
   * outcomes apart: "A. busy" means that the agent was on another call, "C. busy" that the contact
   * declined. In the two DNC labels, "I." is the internal list and "N." the national one.
   */
  shortName: string;
  /**
   * Explains the number in the column, not a single call, which is why the texts start with
   * "Number of". The wording also says what is counted: some entries count calls, others call
   * attempts, and others only campaign calls. Keep that distinction when editing a text, because
   * it tells the reader how to interpret the number.
   */
  description: string;
  /** The dialing modes in which the disposition occurs. */
  subText?: string;
};

/**
 * Shared by the entries for contacts who abandon a call and for answering machines, so that both
 * show the same wording. The entry for calls abandoned by the agent has its own text, because it
 * occurs in the preview dialer instead.
 */
const automaticDialersOnly = 'Progressive and Predictive dialers only';

/** The names and descriptions of system dispositions in the reports. */
export const systemDispositionDescriptions: Partial<
  Record<SystemDispositionId, SystemDispositionDescription>
> = {
  [SystemDispositionId.noAgentRoute]: {
    shortName: 'No-agent route',
    description:
      'Number of incoming calls that ended without being routed to an agent or queue due to call flow settings that do not route calls to agents (configured to Disconnect, Media, Voicemail) or because the caller hung up before reaching an agent',
  },
  [SystemDispositionId.callToSelf]: {
    shortName: 'Call to self',
    description:
      'Number of calls rejected by the system due to misconfiguration of call flow or personal phone, suspecting a potential endless loop',
  },
  [SystemDispositionId.agentNoResponse]: {
    shortName: 'A. no response',
    description:
      'Number of call attempts with no action from the agent, resulting in the call going forward to the next agent',
  },
  [SystemDispositionId.agentBusy]: {
    shortName: 'A. busy',
    description: 'Number of calls where the agent was busy on another call',
  },
  [SystemDispositionId.agentDND]: {
    shortName: 'A. DND',
    description: 'Number of call attempts to agents in DND mode',
  },
  [SystemDispositionId.agentNonExistent]: {
    shortName: 'A. nonexistent',
    description: 'Number of call attempts to non-existent or disabled agents',
  },
  [SystemDispositionId.insufficientFounds]: {
    shortName: 'Insufficient funds',
    description:
      'Number of calls that did not connect because the account’s minute limit was reached during the call, and there were no funds available',
  },
  [SystemDispositionId.invalidNumber]: {
    shortName: 'Invalid number',
    description: 'Number of call attempts to non-existent numbers from the assigned record list',
  },
  [SystemDispositionId.serverError]: {
    shortName: 'Server error',
    description: 'Number of campaign calls that weren’t made due to a server error',
  },
  [SystemDispositionId.timedOut]: {
    shortName: 'Conversation timed out',
    description:
      'Number of calls ended by the system due to reaching the technical call duration limit',
  },
  [SystemDispositionId.accessDenied]: {
    shortName: 'Access denied',
    description:
      'Number of call attempts to agents without emergency address (call a device that is prohibited in the service settings)',
  },
  [SystemDispositionId.contactNoAnswer]: {
    shortName: 'C. no response',
    description:
      'Number of campaign calls with no response from the contact during the max ring time defined by campaign settings',
  },
  [SystemDispositionId.contactBusy]: {
    shortName: 'C. busy',
    description:
      'Number of campaign calls declined by the contact during the max ring time defined by campaign settings',
  },
  [SystemDispositionId.agentAbandoned]: {
    shortName: 'A. abandoned',
    description:
      'Number of call attempts abandoned by the agent during ringing while waiting for the contact’s answer',
    subText: 'Preview dialer only',
  },
  [SystemDispositionId.agentDeclined]: {
    shortName: 'A. declined',
    description:
      'Number of call attempts declined by the agent, resulting in the call going forward to the next agent',
  },
  [SystemDispositionId.abandonedQueue]: {
    shortName: 'Abandoned queue',
    description: 'Number of calls where the contact hung up while waiting in the call queue',
  },
  [SystemDispositionId.callbackRequest]: {
    shortName: 'Callback request',
    description:
      'Number of calls where the contact requested a callback while waiting in the callback queue',
  },
  [SystemDispositionId.connected]: {
    shortName: 'Connected',
    description:
      'Number of connected call attempts, i.e., when both the agent and contact answered a call',
  },
  [SystemDispositionId.blockedByDNC]: {
    shortName: 'I. DNC',
    description:
      'Number of campaign calls that didn’t connect due to numbers being on the internal DNC list',
  },
  [SystemDispositionId.blockedByFedDNC]: {
    shortName: 'N. DNC',
    description:
      'Number of campaign calls that didn’t connect due to numbers being on the national DNC list',
  },
  [SystemDispositionId.contactAbandoned]: {
    shortName: 'C. abandoned',
    description:
      'Number of campaign calls abandoned by the contact while waiting for the agent’s answer',
    subText: automaticDialersOnly,
  },
  [SystemDispositionId.droppedByContact]: {
    shortName: 'C. dropped',
    description:
      'Number of connected calls dropped by the contact within 2 seconds after answering',
  },
  [SystemDispositionId.answeringMachine]: {
    shortName: 'Answering machine',
    description:
      'Number of calls where an answering machine or voicemail was detected during the call attempt',
    subText: automaticDialersOnly,
  },
  [SystemDispositionId.antispamBlocked]: {
    shortName: 'Spam filt.',
    description:
      'Number of calls rejected by the contact’s carrier or device due to spam filters or block-lists',
  },
};

/** All system dispositions have the same style in the tooltip of their column. */
export const systemDispositionTooltip = {
  color: 'secondary-100--130',
  iconColor: 'secondary-110',
  iconText: 'System disposition',
};
