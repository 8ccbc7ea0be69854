import { type SupervisionMode } from './telephony.model.ts';

/**
 * The states of an agent's call, and how commands can change them:
 *
 *   dialing ──► talking ◄──► held
 *                  └────┬─────┘
 *                       ▼
 *               callingConsultant ──► consulting ◄──► withClient
 *                                         ▲               ▲
 *                                         └──► allHeld ◄──┘
 *
 * From every state with a consultant, the call can return to `talking`. If the agent leaves and the
 * call continues without the agent, the state is `joined`.
 */
export type ControlState =
  | 'dialing'
  | 'talking'
  | 'held'
  | 'callingConsultant'
  | 'consulting'
  | 'withClient'
  | 'allHeld'
  | 'joined';

export const Command = {
  ReturnFromMenu: 0,
  Hold: 1,
  DialConsultant: 2,
  Transfer: 3,
  TerminateConsultant: 4,
  MergeAll: 6,
  TerminateAll: 7,
  SwitchToMainCall: 8,
  SwitchToConsultant: 9,
} as const;

const withConsultant = {
  [Command.TerminateConsultant]: 'talking',
  [Command.MergeAll]: 'talking',
} as const;
const steps: Partial<Record<ControlState, Partial<Record<number, ControlState>>>> = {
  talking: {
    [Command.Hold]: 'held',
    [Command.DialConsultant]: 'callingConsultant',
    [Command.Transfer]: 'talking',
  },
  held: {
    [Command.ReturnFromMenu]: 'talking',
    [Command.DialConsultant]: 'callingConsultant',
    [Command.Transfer]: 'held',
  },
  callingConsultant: {
    [Command.ReturnFromMenu]: 'talking',
    [Command.TerminateConsultant]: 'talking',
  },
  consulting: {
    ...withConsultant,
    [Command.Hold]: 'allHeld',
    [Command.SwitchToMainCall]: 'withClient',
  },
  withClient: {
    ...withConsultant,
    [Command.Hold]: 'allHeld',
    [Command.SwitchToConsultant]: 'consulting',
  },
  allHeld: {
    ...withConsultant,
    [Command.SwitchToMainCall]: 'withClient',
    [Command.SwitchToConsultant]: 'consulting',
  },
};

/** Returns the state that a command leads to, or undefined if the command isn't possible now. */
export const nextState = (state: ControlState, command: number): ControlState | undefined =>
  command === Command.TerminateAll ? state : steps[state]?.[command];

export const stateNames: Record<ControlState, string> = {
  dialing: 'OutgoingCallInProgress',
  talking: 'MainCallActive',
  held: 'MainCallOnHold',
  callingConsultant: 'DialingConsultativeContact',
  consulting: 'ConsultativeContactIsConnected',
  withClient: 'MainCallActiveWithConsultant',
  allHeld: 'AllOnHold',
  joined: 'MainCallActive',
};

/** How a supervisor takes part in an agent's call. */
export type Attendance = Exclude<SupervisionMode, 'Intercept'>;
export type Seat = 'agent' | 'main' | 'consultant' | Attendance;

const connectedSeats: Record<ControlState, Seat[]> = {
  dialing: [],
  talking: ['agent', 'main'],
  held: ['main'], // After a merge, several main parties can still talk to each other.
  callingConsultant: ['main'],
  consulting: ['agent', 'consultant'],
  withClient: ['agent', 'main'],
  allHeld: ['main'],
  joined: ['main', 'consultant'],
};

/**
 * Whether the listener hears the speaker. Supervisors hear the agent and everyone the agent hears.
 * Who hears a supervisor depends on the supervisor's mode.
 */
export function canHear(state: ControlState, listener: Seat, speaker: Seat): boolean {
  const talkingSeats = connectedSeats[state];
  const isAgentTalking = talkingSeats.includes('agent');
  if (speaker === 'Whisper') return isAgentTalking && listener === 'agent';
  const isSupervisor = listener === 'Spy' || listener === 'Whisper' || listener === 'BargeIn';
  const canListen = isSupervisor ? isAgentTalking : talkingSeats.includes(listener);
  const canSpeak = speaker === 'BargeIn' ? isAgentTalking : talkingSeats.includes(speaker);
  return canListen && canSpeak;
}
