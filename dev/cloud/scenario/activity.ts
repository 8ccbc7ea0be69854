import { createCall, putCall, stepCall } from './calls.ts';
import { Dice } from './company/dice.ts';
import { dialogues } from './company/phrases.ts';
import { phonesOf } from './contacts.ts';
import { type Call, createInboundMessage } from './journal.ts';
import { recordCommunication, type Scenario } from './scenario.ts';

/** People sign in as these, so nobody else takes calls in their name. */
const SIGNED_IN_USERS = 3;
const MOST_CALLS = 15;

/** Clients call and write, and agents answer, as on a working day. */
export class Activity {
  private readonly scenario: Scenario;
  private readonly dice = new Dice(7);
  private timer: NodeJS.Timeout | undefined;
  private calls: Call[] = [];

  constructor(scenario: Scenario) {
    this.scenario = scenario;
    scenario.events.on('replaced', () => {
      this.calls = [];
    });
  }

  /** 0 stops it. */
  setPace(eventsPerSecond: number): void {
    clearInterval(this.timer);
    if (eventsPerSecond > 0)
      this.timer = setInterval(() => this.step(), 1000 / eventsPerSecond).unref();
  }

  private step(): void {
    const roll = this.dice.roll();
    if (roll < 0.15) return this.receiveMessage();
    const [call] = this.calls;
    if (!call || (roll < 0.4 && this.calls.length < MOST_CALLS)) return this.startCall();
    this.advance(this.dice.pick(this.calls));
  }

  private pickClient(): string {
    const { contacts } = this.scenario;
    const saved = contacts.all().filter(({ isDeleted, isAutomatic }) => !isDeleted && !isAutomatic);
    return phonesOf(this.dice.pick(saved))[0] ?? '+15125559999';
  }

  private startCall(): void {
    const busy = new Set(this.calls.flatMap(({ agents }) => agents.map(({ guid }) => guid)));
    const free = [...this.scenario.users.values()]
      .slice(SIGNED_IN_USERS)
      .filter(({ guid, isDeleted }) => !isDeleted && !busy.has(guid));
    const agent = { guid: this.dice.pick(free).guid, wasConnected: false, hasLeft: false };
    const call = createCall({
      origin: this.dice.chance(0.7) ? 'incoming' : 'outgoing',
      clientNumber: this.pickClient(),
      businessNumber: '+18005550142',
      agents: [agent],
    });
    this.calls.push(call);
    putCall(this.scenario, call, 'initial');
  }

  private advance(call: Call): void {
    if (call.state === 'hold') return stepCall(this.scenario, call, 'unhold');
    if (call.state === 'initial' && this.dice.chance(0.85)) {
      return stepCall(this.scenario, call, 'connected');
    }
    if (call.state === 'connected' && this.dice.chance(0.6)) {
      return stepCall(this.scenario, call, 'hold');
    }
    this.calls = this.calls.filter((other) => other !== call);
    stepCall(this.scenario, call, 'completed');
  }

  private receiveMessage(): void {
    const [line] = this.dice.pick(dialogues.filter(([first]) => first?.by === 'c'));
    const message = createInboundMessage(this.pickClient(), '+15125550100', line?.text ?? '');
    recordCommunication(this.scenario, message, 'smsMms');
  }
}
