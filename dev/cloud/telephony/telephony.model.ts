// The page's tests also use these types, so this file must not import code that needs Node.

/** How an outside number reacts to a call. */
export type Habit =
  | { kind: 'answers'; afterMs: number }
  | { kind: 'rings' } // Until `answer` is called.
  | { kind: 'busy' }
  | { kind: 'unreachable' };

export type IncomingCall = {
  /** The agent whose phone rings. */
  userGuid: string;
  from: string;
  businessNumber: string;
  callerType?: 'cc' | 'cbk' | 'other';
  widgetName?: string;
};

export type CampaignCall = {
  userGuid: string;
  campaignName: string;
  /** The client's index among all records of the campaign. */
  record: number;
};

export type SupervisionMode = 'Spy' | 'Whisper' | 'BargeIn' | 'Intercept';

export type CallAttendance = {
  guid: string;
  supervisorGuid: string;
  /** Null if the supervisor leaves the call. */
  mode: SupervisionMode | null;
};

/** Sent by a softphone when the agent has finished the wrap-up of a campaign call. */
export type WrapUp = {
  Type: 'WrapUpEnd';
  RequestGuid: string;
  AgentDisposition?: string;
  WrapUpTimeSec: number;
  Final?: boolean;
};

/** A key that was pressed during a call. */
export type Tone = { digit: string; ms: number };

/** How loudly each listener heard each speaker in the last second, and the pressed keys. */
export type CallSound = { heard: Record<string, Record<string, number>>; tones: Tone[] };

export type SipHeader = [name: string, value: string];
export type SipParts = { headers: SipHeader[]; body: string };
export type SipRequest = SipParts & { method: string; uri: string };
export type SipResponse = SipParts & { status: number; reason: string };
export type SipMessage = SipRequest | SipResponse;
export type SipLogEntry = { at: number; direction: 'received' | 'sent'; message: SipMessage };

/** Tests and tools control the telephone network with these operations. */
export type TelephonyControl = {
  /** Simulates a call from an outside number to an agent. Returns the guid of the call. */
  placeCall: (call: IncomingCall) => string;
  placeCampaignCall: (call: CampaignCall) => string;
  /** Simulates a supervisor whose application isn't running. */
  attendCall: (attendance: CallAttendance) => void;
  /** Sets how an outside number reacts to calls. By default it answers after 1.5 s. */
  setHabit: (habit: { number: string; habit: Habit }) => void;
  /** Answers the call to an outside number that otherwise keeps ringing. */
  answer: (number: string) => void;
  /** Makes the person at an outside number hang up, even if the agent hasn't answered yet. */
  leave: (number: string) => void;
  /** Sets the delay before the platform executes a softphone's command. The default is 150 ms. */
  setReactionMs: (ms: number) => void;
  /**
   * Rejects a user's registrations, messages and new calls with this SIP status. Null ends the
   * rejection.
   */
  setRefusal: (refusal: { userGuid: string; status: number | null }) => void;
  /** Cuts the connection of a user's softphone. Its calls continue. */
  dropConnection: (userGuid: string) => void;
  /** Keeps the connection of a user's softphone open, but stops reading and sending. */
  silenceConnection: (userGuid: string) => void;
  /** Forgets that a user's softphone is registered, but keeps its connection open. */
  forgetRegistration: (userGuid: string) => void;
  /** Sends a re-INVITE, which softphones must refuse, and returns the status of the response. */
  reinvite: (callGuid: string) => Promise<number>;
  /** Returns an entry for each agent's phone on the call: who hears whom, and the pressed keys. */
  listen: (callGuid: string) => CallSound[];
  sipLog: () => SipLogEntry[];
  wrapUps: () => WrapUp[];
};
