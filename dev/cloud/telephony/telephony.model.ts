// The page's tests control the telephone network from the browser, so this file must not import anything.

/** How an outside number reacts to a call. */
export type Habit =
  | { kind: 'answers'; afterMs: number }
  | { kind: 'rings' } // until `answer` is called
  | { kind: 'busy' }
  | { kind: 'unreachable' };

export type IncomingCall = {
  /** The agent whose telephone rings. */
  userGuid: string;
  from: string;
  businessNumber: string;
  callerType?: 'cc' | 'cbk' | 'other';
  widgetName?: string;
};

export type CampaignCall = {
  userGuid: string;
  campaignName: string;
  /** The place in the campaign's record lists, from 0. */
  record: number;
};

export type SupervisionMode = 'Spy' | 'Whisper' | 'BargeIn' | 'Intercept';

export type CallAttendance = {
  guid: string;
  supervisorGuid: string;
  /** Null to leave. */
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

/** The loudness of each speaker for each listener during the last second, from 0 to 1, and the keys pressed. */
export type CallSound = { heard: Record<string, Record<string, number>>; tones: Tone[] };

export type SipHeader = [name: string, value: string];
export type SipParts = { headers: SipHeader[]; body: string };
export type SipRequest = SipParts & { method: string; uri: string };
export type SipResponse = SipParts & { status: number; reason: string };
export type SipMessage = SipRequest | SipResponse;
export type SipLogEntry = { at: number; direction: 'received' | 'sent'; message: SipMessage };

/** What tests and tools may do to the telephone network. */
export type TelephonyControl = {
  /** Returns the guid of the call. */
  placeCall: (call: IncomingCall) => string;
  placeCampaignCall: (call: CampaignCall) => string;
  /** Lets a colleague who has no client running supervise a call, change the mode, or leave it. */
  attendCall: (attendance: CallAttendance) => void;
  /** Sets how an outside number takes calls. By default it answers after 1.5 s. */
  setHabit: (habit: { number: string; habit: Habit }) => void;
  /** Answers the call of a number with the habit "rings". */
  answer: (number: string) => void;
  /** Hangs up for an outside number, also while it is still calling. */
  leave: (number: string) => void;
  /** Sets the delay before the platform carries out a softphone's command. The default is 150 ms. */
  setReactionMs: (ms: number) => void;
  /** Refuses a user's registrations, messages and new calls with this status. Null accepts them again. */
  setRefusal: (refusal: { userGuid: string; status: number | null }) => void;
  /** Breaks the connection of a user's softphone; calls go on. */
  dropConnection: (userGuid: string) => void;
  /** Keeps the connection of a user's softphone open, but sends nothing over it any more. */
  silenceConnection: (userGuid: string) => void;
  /** Lets a registration lapse while the connection stays. */
  forgetRegistration: (userGuid: string) => void;
  /** Sends the re-INVITE that softphones must refuse, and returns their status. */
  reinvite: (callGuid: string) => Promise<number>;
  /** One for each agent on the call. */
  listen: (callGuid: string) => CallSound[];
  sipLog: () => SipLogEntry[];
  wrapUps: () => WrapUp[];
};
