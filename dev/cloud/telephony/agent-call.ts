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
import type { Party } from './party.ts';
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
/** Sent with the INVITE and with call data. Guid and origin stay the same during a call. */
export type CallData = { callid: string; origin: string; starttime: string; details: CallDetails };

export type AgentCallContext = {
  data: CallData;
  ownNumber: string;
  needsWrapUp: boolean;
  /** Call control is for the agent who has the call, not for a supervisor who listens. */
  isControllable: boolean;
  reactionMs: () => number;
  /** What the company's CRM knows of a caller. */
  contactsOf: (number: string) => object[];
  dial: (to: string, kind: 'consult' | 'transfer', signal: AbortSignal) => Promise<Party>;
  changed: (state: ControlState) => void;
  /** Called when the agent has left and the others may go on. */
  left: () => void;
};

type StateExtras = { cdata?: CallData; reason?: string; info?: { number: string } };
type CallCommand = { command: { id: number; args?: { number: string } } };

/** One agent's call, with everybody whom it connects. */
export class AgentCall {
  readonly context: AgentCallContext;
  readonly mixer = new Mixer();
  private readonly life = new AbortController();
  /** Null once the agent has left the others to themselves. */
  session: AgentPhone | null;
  private current: ControlState = 'dialing';
  private mains: Party[] = [];
  private consultant: Party | null = null;
  private consultation: AbortController | null = null;
  private readonly supervisors = new Map<Party, Attendance>();
  private reactions: Promise<void> = Promise.resolve();

  constructor(session: AgentPhone, context: AgentCallContext) {
    this.session = session;
    this.context = context;
    session.events = {
      command: (body) => this.takeCommand(body),
      ended: () => this.agentLeft(),
    };
  }

  get state(): ControlState {
    return this.current;
  }

  /** Aborted when nobody is left on the call. */
  get over(): AbortSignal {
    return this.life.signal;
  }

  /** Everybody whom the agent talks with. */
  get numbers(): string[] {
    return this.mains.flatMap(({ numbers }) => numbers);
  }

  /** Moves 20 ms of sound. */
  tick(): void {
    if (this.session?.audio.isLost) void this.session.leave();
    const participants: Participant[] = this.mains.map((party) => seated('main', party));
    if (this.consultant) participants.push(seated('consultant', this.consultant));
    for (const [party, mode] of this.supervisors) participants.push(seated(mode, party));
    if (this.session) participants.push({ seat: 'agent', name: 'agent', end: this.session.audio });
    this.mixer.tick(this.current, participants);
  }

  /** Sends the call's data to the softphone while the other side still rings. */
  announce(reason?: string): void {
    this.tellState({ cdata: this.context.data, reason });
  }

  tellEvent(name: string, details: object = {}): void {
    const common = { consultant_call_enabled: this.mayConsult, parties: this.parties() };
    void this.session?.tell({ cevent: { event_name: name, ...common, ...details } });
  }

  /** Called when the other side has answered. */
  connect(parties: Party[], extras: StateExtras = {}): void {
    for (const party of parties) this.seatMain(party);
    this.enter('talking', extras);
  }

  attend(supervisor: Party, mode: Attendance): void {
    this.supervisors.set(supervisor, mode);
    const left = () => {
      this.supervisors.delete(supervisor);
      if (mode !== 'Spy') this.tellEvent('MainCallPartiesChanged');
    };
    supervisor.events = { left, changed: () => undefined };
    if (mode !== 'Spy') this.tellEvent('MainCallPartiesChanged');
  }

  /** Hands the other parties over to a supervisor and ends the agent's call. */
  handOver(interceptorGuid: string): Party[] {
    const parties = this.mains;
    this.mains = [];
    const reason = 'InterceptedBySv';
    this.tellEvent('Terminated', { reason, interceptor_guid: interceptorGuid });
    void this.end();
    return parties;
  }

  async end(headers: SipHeader[] = []): Promise<void> {
    this.consultation?.abort();
    const everybody = [...this.everybody(), ...this.supervisors.keys()];
    this.mains = [];
    this.consultant = null;
    this.supervisors.clear();
    for (const party of everybody) {
      party.events = { left: () => undefined, changed: () => undefined };
      party.dismiss();
    }
    this.life.abort();
    await this.session?.end(headers);
  }

  private everybody(): Party[] {
    return this.consultant ? [...this.mains, this.consultant] : this.mains;
  }

  /** Commands and events take effect in order, each after the platform's reaction time. */
  private react(step: () => void): void {
    this.reactions = this.reactions.then(() => delay(this.context.reactionMs())).then(step);
  }

  private takeCommand(body: string): number {
    const { command }: CallCommand = JSON.parse(body);
    const isPossible = nextState(this.current, command.id) !== undefined;
    if (!this.context.isControllable || !isPossible) return 480;
    this.react(() => this.perform(command));
    return 200;
  }

  private perform({ id, args }: CallCommand['command']): void {
    const next = nextState(this.current, id);
    if (next === undefined) return this.tellEvent('CommandFailed');
    const number = userOf(args?.number);
    switch (id) {
      case Command.TerminateAll:
        return void this.end();
      case Command.DialConsultant:
        this.enter('held');
        return this.react(() => this.callConsultant(number));
      case Command.Transfer:
        return void this.transfer(number);
      case Command.ReturnFromMenu:
      case Command.TerminateConsultant:
        this.dropConsultant();
        return this.enter(next);
      case Command.MergeAll:
        this.merge();
        return this.enter(next);
      default:
        return this.enter(next);
    }
  }

  private callConsultant(number: string): void {
    const consultation = new AbortController();
    this.consultation = consultation;
    this.enter('callingConsultant', { cdata: this.context.data, info: { number } });
    const arrive = (party: Party) => {
      if (consultation.signal.aborted) return party.dismiss();
      this.consultation = null;
      this.consultant = party;
      party.events = { left: () => this.react(() => this.consultantLeft()), changed: this.changed };
      if (this.session) this.enter('consulting');
      else this.leaveTogether();
    };
    const stayAway = () => {
      if (consultation.signal.aborted) return;
      this.consultation = null;
      this.consultantLeft();
    };
    this.context.dial(number, 'consult', consultation.signal).then(
      (party) => this.react(() => arrive(party)),
      () => this.react(stayAway),
    );
  }

  private async transfer(number: string): Promise<void> {
    const { signal } = new AbortController();
    const party = await this.context.dial(number, 'transfer', signal).catch(() => null);
    if (!party) {
      this.context.changed(this.current); // the record says that it rings
      return this.tellEvent('CommandFailed');
    }
    this.seatMain(party);
    void this.session?.end();
    this.context.left();
    this.leaveTogether();
  }

  private dropConsultant(): void {
    this.consultation?.abort();
    this.consultation = null;
    if (!this.consultant) return;
    this.consultant.events = { left: () => undefined, changed: () => undefined };
    this.consultant.dismiss();
    this.consultant = null;
    this.tellEvent('ConsultantDisconnected');
  }

  private merge(): void {
    if (!this.consultant) return;
    this.seatMain(this.consultant);
    this.consultant = null;
    this.introduceAll();
    this.tellEvent('AddedToMainCall');
  }

  private consultantLeft(): void {
    this.consultant = null;
    if (!this.session) return void this.end();
    this.tellEvent('ConsultantDisconnected');
    this.goOnWithOne();
  }

  /** Whoever stays remains on hold until the agent comes back to them. */
  private goOnWithOne(): void {
    this.enter(this.current === 'allHeld' ? 'held' : 'talking');
  }

  private mainLeft(party: Party): void {
    this.mains = this.mains.filter((main) => main !== party);
    const staying = this.everybody().length + (this.session ? 1 : 0);
    if (staying < 2) return void this.end();
    if (this.mains.length > 0) {
      this.introduceAll();
      return this.tellEvent('MainCallPartiesChanged');
    }
    this.tellEvent('MainCallDisconnected');
    if (this.consultant) this.seatMain(this.consultant);
    this.consultant = null;
    this.goOnWithOne();
  }

  private agentLeft(): void {
    this.session = null;
    this.context.left();
    if (this.consultation) return; // the client waits for the consultant to answer
    this.leaveTogether();
  }

  /** The remaining parties stay connected when the agent leaves. */
  private leaveTogether(): void {
    this.session = null;
    if (this.everybody().length < 2) return void this.end();
    if (this.consultant) this.seatMain(this.consultant);
    this.consultant = null;
    this.introduceAll();
    this.enter('joined');
  }

  private seatMain(party: Party): void {
    this.mains.push(party);
    party.events = { left: () => this.react(() => this.mainLeft(party)), changed: this.changed };
  }

  private introduceAll(): void {
    const own = this.session ? [this.context.ownNumber] : [];
    for (const party of this.mains) {
      const others = this.mains.filter((main) => main !== party);
      party.introduce([...own, ...others.flatMap(({ numbers }) => numbers)]);
    }
  }

  private readonly changed = (): void => this.tellEvent('MainCallPartiesChanged');

  private enter(state: ControlState, extras: StateExtras = {}): void {
    this.current = state;
    this.context.changed(state);
    this.tellState(extras);
  }

  private tellState({ cdata, reason, info }: StateExtras): void {
    const { isControllable, needsWrapUp } = this.context;
    const cstate = {
      state_name: stateNames[this.current],
      state_change_reason_name: reason,
      ctrl_enabled: isControllable && this.current !== 'dialing',
      consultant_call_enabled: this.mayConsult,
      wrap_up_required: needsWrapUp || undefined,
      parties: this.parties(),
      state_info: info,
    };
    void this.session?.tell({ cdata, cstate });
  }

  private get mayConsult(): boolean {
    const isFree = this.current === 'talking' || this.current === 'held';
    return this.context.isControllable && isFree;
  }

  /** Who is on the main call, as call control lists them. */
  private parties(): object[] {
    const talking = this.numbers.map((party) => ({
      party,
      contacts: this.context.contactsOf(party),
    }));
    const supervising = [...this.supervisors]
      .filter(([, mode]) => mode !== 'Spy')
      .map(([{ numbers }, crole]) => ({ party: numbers[0], contacts: [], crole }));
    return [...talking, ...supervising];
  }
}

const seated = (seat: Seat, end: Party): Participant => ({ seat, name: end.numbers[0] ?? '', end });
