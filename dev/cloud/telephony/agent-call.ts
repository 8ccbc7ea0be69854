/*
 * Runs an agent's phone call from dialing to hang-up, including hold, consultation, transfer and
 * supervision. Commands from the softphone are checked against the state machine of `nextState`
 * and answered at once, then carried out through a queue that imitates the platform's delay. Most
 * departures of parties pass through the same queue, while the agent's own departure takes effect
 * immediately. Each change of state goes to the context and, as long as the agent is connected, to
 * the softphone. Independently of this, `tick` hands the current state and participants to the
 * mixer. The call ends for everyone once fewer than two people remain, not counting supervisors.
 */
import { setTimeout as delay } from 'node:timers/promises';
import type { AgentPhone } from './agent-phone.ts';
import {
  type Attendance,
  Command,
  type ControlState,
  nextState,
  type Seat,
  stateNames,
} from './call-control.ts';
import { Mixer, type Participant } from './mixer.ts';
import { noEvents, type Party } from './party.ts';
import { userOf } from './sip-message.ts';
import { type SipHeader } from './telephony.model.ts';

export type CallDetails = {
  crole?: string;
  campid?: string;
  campname?: string;
  sessid?: string;
  campmode?: number;
  client?: string;
  caller?: { type: string; validated: boolean };
  type?: string;
  aa?: number;
  widget_name?: string;
};
/** Describes the call to the softphone. `callid` and `origin` never change during a call. */
export type CallData = { callid: string; origin: string; starttime: string; details: CallDetails };

export type AgentCallContext = {
  data: CallData;
  ownNumber: string;
  needsWrapUp: boolean;
  /**
   * Whether the agent can hold, transfer or end the call. Supervisors can't, unless they have taken
   * over the call.
   */
  isControllable: boolean;
  /**
   * Called anew for each queued step, so the delay may differ from step to step.
   */
  reactionMs: () => number;
  /** Returns the contacts with this number in the company's CRM. */
  contactsOf: (number: string) => object[];
  /**
   * Must reject if nobody answers. An answer that arrives after `signal` has aborted is tolerated
   * in consultations, because the party is then dismissed.
   */
  dial: (to: string, kind: 'consult' | 'transfer', signal: AbortSignal) => Promise<Party>;
  /**
   * Can be called with an unchanged state, which happens after a failed transfer.
   */
  onStateChanged: (state: ControlState) => void;
  /** Called when the agent has left the call, which may continue between the other parties. */
  onAgentLeft: () => void;
};

/**
 * Extras belong to a single state message. They aren't stored or repeated in later ones.
 */
type StateExtras = { cdata?: CallData; reason?: string; info?: { number: string } };
type CallCommand = { command: { id: number; args?: { number: string } } };

/** An agent's call with all its parties: clients, colleagues and supervisors. */
export class AgentCall {
  readonly context: AgentCallContext;
  readonly mixer = new Mixer();
  private readonly lifetime = new AbortController();
  /** Null after the agent has hung up or transferred the call. */
  session: AgentPhone | null;
  private currentState: ControlState = 'dialing';
  private mainParties: Party[] = [];
  private consultant: Party | null = null;
  /**
   * Set from the start of dialing until the queued step has handled the answer or failure, not
   * just until `dial` settles. An abort in between therefore still takes effect.
   */
  private pendingConsultation: AbortController | null = null;
  /**
   * Kept apart from the other parties, so that supervisors alone can't keep a call alive.
   */
  private readonly supervisors = new Map<Party, Attendance>();
  /**
   * The end of the queue of steps. See `enqueueStep`.
   */
  private reactions: Promise<void> = Promise.resolve();

  constructor(session: AgentPhone, context: AgentCallContext) {
    this.session = session;
    this.context = context;
    session.events = {
      command: (body) => this.acceptCommand(body),
      ended: () => this.handleAgentLeft(),
    };
  }

  get state(): ControlState {
    return this.currentState;
  }

  /** Aborts when the call has ended for everyone. */
  get endSignal(): AbortSignal {
    return this.lifetime.signal;
  }

  /** The numbers of the parties in the main conversation, without a consultant or supervisors. */
  get numbers(): string[] {
    return this.mainParties.flatMap(({ numbers }) => numbers);
  }

  /** Transmits the next 20 ms of sound between the parties. */
  tick(): void {
    if (this.session?.audio.isLost) void this.session.leave();
    // The list is rebuilt on every tick, so joins, departures and changed numbers are heard or
    // seen by the mixer without further notice.
    const participants: Participant[] = this.mainParties.map((party) =>
      toParticipant('main', party),
    );
    if (this.consultant) participants.push(toParticipant('consultant', this.consultant));
    for (const [party, mode] of this.supervisors) participants.push(toParticipant(mode, party));
    if (this.session) participants.push({ seat: 'agent', name: 'agent', end: this.session.audio });
    this.mixer.tick(this.currentState, participants);
  }

  /** Sends the call's data to the softphone while the other side is still ringing. */
  announce(reason?: string): void {
    // Leaves the state as it is. While that is "dialing", the message tells the softphone that the
    // call can't be controlled yet.
    this.sendState({ cdata: this.context.data, reason });
  }

  /**
   * `details` come last and would replace common fields of the same name. Nothing is sent after
   * the agent has left.
   */
  sendEvent(name: string, details: object = {}): void {
    const common = { consultant_call_enabled: this.mayConsult, parties: this.describeParties() };
    void this.session?.sendMessage({ cevent: { event_name: name, ...common, ...details } });
  }

  /** Called when the other side has answered. */
  connect(parties: Party[], extras: StateExtras = {}): void {
    // Parties are added before the state changes, because the state message describes them.
    for (const party of parties) this.addMainParty(party);
    this.changeState('talking', extras);
  }

  addSupervisor(supervisor: Party, mode: Attendance): void {
    const isVisible = mode !== 'Spy';
    this.supervisors.set(supervisor, mode);
    // Runs immediately instead of through the queue, and never ends the call. A supervisor in
    // "Spy" mode comes and goes without any event, so the agent doesn't notice.
    const onLeave = () => {
      this.supervisors.delete(supervisor);
      if (isVisible) this.reportChangedParties();
    };
    supervisor.events = { ...noEvents, onLeave };
    if (isVisible) this.reportChangedParties();
  }

  /** Hands the other parties over to a supervisor and ends the agent's call. */
  handOver(interceptorGuid: string): Party[] {
    // Only the main parties are handed over. `end` dismisses a consultant and the supervisors. The
    // returned parties keep this call's event handlers until their new owner replaces them.
    const handedOverParties = this.mainParties;
    this.mainParties = []; // Keeps `end` from hanging up on them.
    const reason = 'InterceptedBySv';
    this.sendEvent('Terminated', { reason, interceptor_guid: interceptorGuid });
    void this.end();
    return handedOverParties;
  }

  /**
   * Ends the call for everyone. The lists are emptied and the event handlers detached before each
   * party is dismissed, so that a dismissal can't queue a step that treats it as someone leaving.
   * Aborting a pending consultation makes sure that a late answer is dismissed too.
   */
  async end(headers: SipHeader[] = []): Promise<void> {
    this.pendingConsultation?.abort();
    const allParties = [...this.listParties(), ...this.supervisors.keys()];
    this.mainParties = [];
    this.consultant = null;
    this.supervisors.clear();
    for (const party of allParties) {
      party.events = noEvents;
      party.dismiss();
    }
    this.lifetime.abort();
    await this.session?.end(headers);
  }

  /**
   * Without a consultant, this is the list of main parties itself and not a copy, so callers must
   * not modify it.
   */
  private listParties(): Party[] {
    return this.consultant ? [...this.mainParties, this.consultant] : this.mainParties;
  }

  /** Runs the steps one after another, each after the platform's reaction time. */
  private enqueueStep(step: () => void): void {
    // With a reaction time of 100 ms, two commands that arrive together run after about 100 and
    // 200 ms. A step that queues another one puts it behind those already waiting. Steps must not
    // throw, because a rejected promise would skip all later steps.
    this.reactions = this.reactions.then(() => delay(this.context.reactionMs())).then(step);
  }

  private acceptCommand(body: string): number {
    const { command }: CallCommand = JSON.parse(body);
    // Returns a SIP status code. 200 means only that the command was queued. If it turns out to be
    // impossible later, the softphone receives "CommandFailed".
    const isPossible = nextState(this.currentState, command.id) !== undefined;
    if (!this.context.isControllable || !isPossible) return 480;
    this.enqueueStep(() => this.executeCommand(command));
    return 200;
  }

  private executeCommand({ id, args }: CallCommand['command']): void {
    // Checked again, because steps that were queued earlier may have changed the state since the
    // command was accepted.
    const newState = nextState(this.currentState, id);
    if (newState === undefined) return this.sendEvent('CommandFailed');
    const number = userOf(args?.number);
    switch (id) {
      case Command.TerminateAll:
        return void this.end();
      case Command.DialConsultant:
        // The softphone sees the call on hold first, and "callingConsultant" one reaction time
        // later.
        this.changeState('held');
        return this.enqueueStep(() => this.callConsultant(number));
      case Command.Transfer:
        // Not awaited, so the queue goes on while the other side rings.
        return void this.transfer(number);
      case Command.ReturnFromMenu:
      case Command.TerminateConsultant:
        this.dropConsultant();
        return this.changeState(newState);
      case Command.MergeAll:
        this.mergeConsultant();
        return this.changeState(newState);
      default:
        // The remaining commands need no work on the parties. The next `tick` passes the new state
        // to the mixer.
        return this.changeState(newState);
    }
  }

  private callConsultant(number: string): void {
    const consultation = new AbortController();
    const { signal } = consultation;
    this.pendingConsultation = consultation;
    this.changeState('callingConsultant', { cdata: this.context.data, info: { number } });
    this.context.dial(number, 'consult', signal).then(
      (party) => this.enqueueStep(() => this.connectConsultant(party, signal)),
      () => this.enqueueStep(() => this.handleUnansweredConsultation(signal)),
    );
  }

  private connectConsultant(party: Party, signal: AbortSignal): void {
    // The consultant answered, but the consultation was cancelled before this step ran.
    if (signal.aborted) return party.dismiss();
    this.pendingConsultation = null;
    this.consultant = party;
    party.events = {
      onLeave: () => this.enqueueStep(() => this.handleConsultantLeft()),
      onNumbersChanged: this.reportChangedParties,
    };
    // The agent hung up while the consultant's phone was ringing. The waiting client is now
    // connected directly.
    if (this.hasAgentLeft) this.connectRemainingParties();
    else this.changeState('consulting');
  }

  private handleUnansweredConsultation(signal: AbortSignal): void {
    // Whoever aborted the consultation has already taken care of the state.
    if (signal.aborted) return;
    this.pendingConsultation = null;
    this.handleConsultantLeft();
  }

  private async transfer(number: string): Promise<void> {
    const neverAborted = new AbortController().signal;
    const party = await this.context.dial(number, 'transfer', neverAborted).catch(() => null);
    if (!party) {
      this.context.onStateChanged(this.currentState); // Stops the stored call from ringing.
      return this.sendEvent('CommandFailed');
    }
    this.addMainParty(party);
    // The session is cleared before the parties are connected, because `updatePartyNumbers` would
    // otherwise still list the agent's number.
    void this.session?.end();
    this.context.onAgentLeft();
    this.session = null;
    this.connectRemainingParties();
  }

  private dropConsultant(): void {
    this.pendingConsultation?.abort();
    this.pendingConsultation = null;
    if (!this.consultant) return;
    // Without this, the dismissal could queue `handleConsultantLeft`, which would report the
    // disconnection twice.
    this.consultant.events = noEvents;
    this.consultant.dismiss();
    this.consultant = null;
    this.sendEvent('ConsultantDisconnected');
  }

  private mergeConsultant(): void {
    if (!this.consultant) return;
    this.moveConsultantToMainCall();
    this.updatePartyNumbers();
    this.sendEvent('AddedToMainCall');
  }

  private moveConsultantToMainCall(): void {
    // `addMainParty` also replaces the event handlers, so a later departure counts as that of a
    // main party.
    if (this.consultant) this.addMainParty(this.consultant);
    this.consultant = null;
  }

  private handleConsultantLeft(): void {
    this.consultant = null;
    if (this.hasAgentLeft) return void this.end();
    this.sendEvent('ConsultantDisconnected');
    this.continueWithOneParty();
  }

  /** Continues with the remaining party, who stays on hold if everyone was on hold. */
  private continueWithOneParty(): void {
    this.changeState(this.currentState === 'allHeld' ? 'held' : 'talking');
  }

  private handleMainPartyLeft(party: Party): void {
    this.mainParties = this.mainParties.filter((mainParty) => mainParty !== party);
    const agentCount = this.hasAgentLeft ? 0 : 1;
    // If the client leaves an agent and a consultant, 1 + 1 = 2 people remain and the consultant
    // takes the client's place. If the client leaves only the agent, 0 + 1 = 1 and the call ends.
    // A consultant who is still ringing doesn't count.
    const remainingPeopleCount = this.listParties().length + agentCount;
    if (remainingPeopleCount < 2) return void this.end();
    const doesMainCallContinue = this.mainParties.length > 0;
    if (doesMainCallContinue) {
      this.updatePartyNumbers();
      return this.reportChangedParties();
    }
    this.sendEvent('MainCallDisconnected');
    this.moveConsultantToMainCall();
    this.continueWithOneParty();
  }

  private handleAgentLeft(): void {
    this.session = null;
    this.context.onAgentLeft();
    // If so, the client waits. `connectConsultant` or `handleUnansweredConsultation` then joins
    // the parties or ends the call.
    const isClientWaitingForConsultant = this.pendingConsultation !== null;
    if (!isClientWaitingForConsultant) this.connectRemainingParties();
  }

  /** Connects the remaining parties with each other after the agent has left. */
  private connectRemainingParties(): void {
    // An agent who hangs up on a single client ends the call. With a client and a consultant,
    // those two continue.
    if (this.listParties().length < 2) return void this.end();
    this.moveConsultantToMainCall();
    this.updatePartyNumbers();
    this.changeState('joined');
  }

  private addMainParty(party: Party): void {
    this.mainParties.push(party);
    party.events = {
      onLeave: () => this.enqueueStep(() => this.handleMainPartyLeft(party)),
      onNumbersChanged: this.reportChangedParties,
    };
  }

  /**
   * Tells each main party whom it is talking to. If agent 101 speaks with A and B, A gets 101 and
   * B. After the agent has left, A gets only B.
   */
  private updatePartyNumbers(): void {
    const agentNumbers = this.hasAgentLeft ? [] : [this.context.ownNumber];
    for (const party of this.mainParties) {
      const otherParties = this.mainParties.filter((otherParty) => otherParty !== party);
      const partyNumbers = otherParties.flatMap(({ numbers }) => numbers);
      party.setOtherNumbers([...agentNumbers, ...partyNumbers]);
    }
  }

  /**
   * An arrow function, because it is passed on as a callback and would otherwise lose `this`.
   */
  private readonly reportChangedParties = (): void => this.sendEvent('MainCallPartiesChanged');

  private changeState(state: ControlState, extras: StateExtras = {}): void {
    // Must come first, because `sendState` reads the new state.
    this.currentState = state;
    this.context.onStateChanged(state);
    this.sendState(extras);
  }

  private sendState({ cdata, reason, info }: StateExtras): void {
    const { isControllable, needsWrapUp } = this.context;
    const cstate = {
      state_name: stateNames[this.currentState],
      state_change_reason_name: reason,
      ctrl_enabled: isControllable && this.currentState !== 'dialing',
      consultant_call_enabled: this.mayConsult,
      wrap_up_required: needsWrapUp || undefined,
      parties: this.describeParties(),
      state_info: info,
    };
    void this.session?.sendMessage({ cdata, cstate });
  }

  private get hasAgentLeft(): boolean {
    return this.session === null;
  }

  private get mayConsult(): boolean {
    const isFree = this.currentState === 'talking' || this.currentState === 'held';
    return this.context.isControllable && isFree;
  }

  /**
   * Describes the other people on the main call, and the supervisors whom the agent can see, in the
   * format that softphones expect.
   */
  private describeParties(): object[] {
    const speakers = this.numbers.map((number) => ({
      party: number,
      contacts: this.context.contactsOf(number),
    }));
    const visibleSupervisors = [...this.supervisors]
      .filter(([, mode]) => mode !== 'Spy')
      .map(([{ numbers }, mode]) => ({ party: numbers[0], contacts: [], crole: mode }));
    return [...speakers, ...visibleSupervisors];
  }
}

const toParticipant = (seat: Seat, end: Party): Participant => ({
  seat,
  name: end.numbers[0] ?? '',
  end,
});
