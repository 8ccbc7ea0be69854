/*
 * Assembles the whole sample company: staff, clients, statuses, campaigns and a journal of calls
 * and messages. createCompany first builds the scenario object, then starts the live calls, and
 * only then creates the CallBook that places the past calls around them. The fill functions share
 * this book, and each call that they add takes up time that later calls can't use. At the end, the
 * statuses are adjusted to the finished calls.
 */
import { EventEmitter } from 'node:events';
import { ContactBook, phonesOf } from '../contacts.ts';
import { Journal } from '../journal.ts';
import { createAutomaticContact, type Scenario } from '../scenario.ts';
import {
  type ActiveStatus,
  type Presence,
  type Status,
  statusIdOf,
  type Statuses,
  systemStatuses,
} from '../statuses.ts';
import { type User } from '../users.ts';
import { addClients, clientNumber } from './clients.ts';
import {
  createCall,
  createHistory,
  createInternalCall,
  pickMoment,
  type Relation,
} from './conversations.ts';
import { createRoles } from './custom-roles.ts';
import { Dice } from './dice.ts';
import { createDialer } from './dialer.ts';
import { CallBook } from './call-book.ts';
import { addCampaignCalls } from './campaign-calls.ts';
import { addUnusualCalls } from './unusual-calls.ts';
import { addUnusualClients } from './unusual-clients.ts';
import { startCalls } from './live-calls.ts';
import {
  createLines,
  createNumbers,
  createUsers,
  createWorkgroups,
  SIGNED_IN_USERS,
} from './staff.ts';

/**
 * Controls how much data createCompany generates.
 */
export type CompanySize = {
  /**
   * Includes deleted users, who get no status and no calls from the fill functions here.
   */
  users: number;
  clients: number;
  /** The number of callers who aren't saved as clients. */
  unsavedNumbers: number;
  campaigns: number;
  /** The number of business numbers. */
  numbers: number;
  /** The largest number of conversations with one client. */
  topicsPerClient: number;
  campaignCalls: number;
  liveCalls: number;
  /** The number of teams. Each team has a role of its own. */
  teams: number;
};

const DAY_IN_MS = 24 * 3600_000;

/**
 * These statuses must come before the former ones when the two lists are joined, because
 * createStatuses tells them apart by position.
 */
const customStatuses: [name: string, presence: Presence, description: string][] = [
  ['Lunch', 'dnd', 'Away for up to an hour'],
  ['Training', 'dnd', 'Learning something new'],
  ['Team meeting', 'dnd', 'Back right after it'],
  ['Showroom', 'available', 'With visitors, but reachable'],
];
/** Deleted statuses. Reports still show them for the days before they were deleted. */
const formerStatuses: typeof customStatuses = [
  ['Coffee break', 'dnd', 'Ten minutes in the morning'],
  ['Home office', 'available', 'At home, but reachable'],
];

function createStatuses(users: User[], dice: Dice, now: Date): Statuses {
  // With four current statuses, indexes 4 and 5 are the deleted ones. The order continues after
  // the system statuses.
  const createdStatuses = [...customStatuses, ...formerStatuses].map(
    ([name, presence, description], index): Status => ({
      id: dice.guid(),
      name,
      description,
      presence,
      selectable: 'selectable',
      isSystem: false,
      isDeleted: index >= customStatuses.length,
      orderIndex: systemStatuses.length + index,
    }),
  );
  // Excludes the deleted statuses, so that no user currently has one.
  const choosableStatuses = createdStatuses.slice(0, customStatuses.length);
  const pickStatus = (): Omit<ActiveStatus, 'changedAt'> => {
    // Gives about 15% offline, 15% a custom status, 6% "do not disturb" and the remaining 64%
    // available.
    const roll = dice.roll();
    if (roll < 0.15) return { statusId: statusIdOf('offline'), innerPresence: 'available' };
    if (roll < 0.3) return { statusId: dice.pick(choosableStatuses).id, innerPresence: null };
    if (roll < 0.36) return { statusId: statusIdOf('dnd'), innerPresence: null };
    return { statusId: statusIdOf('available'), innerPresence: null };
  };
  // The start is a first guess, which startStatusesAfterCalls can move to a later time.
  const createActiveStatus = (): ActiveStatus => ({
    ...pickStatus(),
    changedAt: new Date(now.getTime() - dice.whole(1, 180) * 60_000),
  });
  return {
    updatedAt: new Date(now.getTime() - 20 * DAY_IN_MS),
    catalog: [...systemStatuses, ...createdStatuses],
    active: new Map(users.map(({ guid }) => [guid, createActiveStatus()])),
    beforeCalls: new Map(),
    beforeOffline: new Map(),
  };
}

/**
 * Creates past calls and messages. The first user gets the most, because developers and tests
 * usually sign in as that user.
 */
function fillJournal(
  scenario: Scenario,
  book: CallBook,
  agents: User[],
  size: CompanySize,
  dice: Dice,
  now: Date,
): void {
  const { contacts, journal } = scenario;
  // Deleted numbers get no new conversations.
  const numbers = [...scenario.numbers.values()].filter(({ deletedAt }) => !deletedAt);
  const [signedInUser] = agents;
  if (!signedInUser) return;
  // The first user is also among the agents of the second draw. With 50 agents, this user gets
  // 0.12 + 0.88 / 50, or about 14% of the relations.
  const createRelation = (name: string, number: string): Relation => ({
    client: { name, number },
    agent: dice.chance(0.12) ? signedInUser : dice.pick(agents),
    businessNumber: dice.pick(numbers).number,
  });
  // With 100 saved clients, indexes 0 to 199 are reserved for them, so the first unsaved caller
  // gets index 200.
  for (let index = 0; index < size.unsavedNumbers; index++) {
    // Skips the numbers of the saved clients, who have up to two numbers each.
    const number = clientNumber(size.clients * 2 + index);
    const call = createCall(createRelation('', number), dice, pickMoment(dice, now));
    contacts.put(createAutomaticContact(scenario, number, call.at));
    book.put(call);
  }
  for (const contact of contacts.all()) {
    const [number] = phonesOf(contact);
    // Automatic contacts already have their call from the loop above. One in ten of the other
    // clients stays without a history.
    if (contact.isAutomatic || !number || dice.chance(0.1)) continue;
    const relation = createRelation(contact.firstName, number);
    const topicCount = dice.whole(1, size.topicsPerClient);
    for (const entry of createHistory(relation, topicCount, dice, now)) {
      // Calls have to go through the book, which keeps agents from being on two at once. Messages
      // take up no time and go straight to the journal.
      if (entry.kind === 'call') book.put(entry);
      else journal.put(entry);
    }
    // Read from the journal and not from the created history, because the book can have moved the
    // calls.
    const latest = journal.withClient(number).at(-1);
    if (latest && latest.at > contact.changedAt) contacts.put({ ...contact, changedAt: latest.at });
  }
  // Starts at 1 to leave out the signed-in user, who takes part in each of these calls. At most 59
  // colleagues are used, whatever the size of the company.
  for (const colleague of agents.slice(1, 60)) {
    const count = dice.whole(0, 3);
    for (let index = 0; index < count; index++) {
      // Either of the two can be the first of the pair, with equal probability.
      const pair: [User, User] = dice.chance(0.5)
        ? [signedInUser, colleague]
        : [colleague, signedInUser];
      book.put(createInternalCall(...pair, dice, pickMoment(dice, now)));
    }
  }
}

/** Adds calls in the last hour, so that dashboards have something to show at any time of day. */
function fillLastHour(
  { contacts }: Scenario,
  book: CallBook,
  agents: User[],
  dice: Dice,
  now: Date,
): void {
  const clients = contacts.all().filter(({ isAutomatic }) => !isAutomatic);
  // Goes forward in time from 59 minutes ago, in steps of one to three minutes, and stops before
  // the last two minutes.
  for (let minutesAgo = 59; minutesAgo > 2; minutesAgo -= dice.whole(1, 3)) {
    const client = dice.pick(clients);
    const [number] = phonesOf(client);
    if (!number) continue;
    const relation: Relation = {
      client: { name: client.firstName, number },
      agent: dice.pick(agents),
      businessNumber: '+18005550142',
    };
    const at = new Date(now.getTime() - minutesAgo * 60_000);
    const call = createCall(relation, dice, at, 'incoming');
    const hasEnded = call.endedAt !== null && call.endedAt <= now;
    // The book would move such a call back by an hour, out of the period that this function fills,
    // so it is left out.
    if (!hasEnded) continue;
    book.put(call);
    // Later rounds are closer to now, so a client who is picked twice keeps the later time.
    contacts.put({ ...client, changedAt: at });
  }
}

/**
 * Users are "On a call" during their calls, so their current status can't be older than the end of
 * their last call. Moves the start of older statuses to that time.
 */
function startStatusesAfterCalls({ statuses }: Scenario, { lastCallEnds }: CallBook): void {
  for (const [guid, status] of statuses.active) {
    // Users without calls get 0, so their status stays as it is.
    const lastCallEnd = lastCallEnds.get(guid) ?? 0;
    const isOnCall = lastCallEnd === Infinity;
    const isTooEarly = status.changedAt.getTime() < lastCallEnd;
    // A status from 14:00 moves to 14:20 if the last call ended then. Users on a live call are
    // left out, because Infinity gives no valid date.
    if (isTooEarly && !isOnCall) status.changedAt = new Date(lastCallEnd);
  }
}

/**
 * Creates the sample company Cedar & Finch, which offers home services in Texas. The same size
 * always gives the same users, clients and campaigns. The calls also depend on `now`.
 */
export function createCompany(size: CompanySize, now = new Date()): Scenario {
  // Nearly all steps below draw from this one sequence, so an additional draw changes the data
  // that is created after it.
  const dice = new Dice(2026);
  const users = createUsers(size.users, dice, now);
  // Keeps the order of the users, so the first agent is the one whom fillJournal treats as signed
  // in.
  const agents = users.filter(({ isDeleted }) => !isDeleted);
  const contacts = new ContactBook();
  addClients(contacts, size.clients, dice, now);
  // Properties are evaluated from top to bottom, and several draw from the dice, so changing their
  // order changes the sample data.
  const scenario: Scenario = {
    events: new EventEmitter(),
    tenant: {
      id: dice.guid(),
      idx: 318,
      accountName: 'Cedar & Finch Home Services',
      plan: 'Contact Center Pro',
      createdAt: new Date(now.getTime() - 1400 * DAY_IN_MS),
    },
    settings: {
      isEmergencyAddressRequired: false,
      noAnswerAction: 2,
      manager: null,
      userOperationSizeLimit: 100,
      allowsInternationalCalls: false,
    },
    users: new Map(users.map((user) => [user.guid, user])),
    roles: createRoles(size.teams),
    workgroups: createWorkgroups(users, dice),
    numbers: new Map(createNumbers(size.numbers, now).map((number) => [number.number, number])),
    lines: new Map(createLines(users, dice).map((line) => [line.sipUser, line])),
    contacts,
    journal: new Journal(),
    messagesLimitedUntil: now,
    statuses: createStatuses(agents, dice, now),
    dialer: createDialer(size.campaigns, users, contacts, dice, now),
    formerNames: new Map(),
    impersonators: new Map(),
    pendingReloads: new Set(),
    telephony: { id: 'cf-318', nodeId: 'node-1', proxies: [] },
  };
  // The agents at the start of the list are for signing in, so they are kept out of the live calls
  // and the calls of the last hour.
  const simulatedAgents = agents.slice(SIGNED_IN_USERS);
  startCalls(scenario, simulatedAgents, size.liveCalls, dice, now);
  // Must come after startCalls, because the constructor reserves the live calls only once.
  const book = new CallBook(scenario, dice, now);
  // Comes before the other past calls, so that these recent calls get their times first and later
  // ones have to give way.
  fillLastHour(scenario, book, simulatedAgents, dice, now);
  if (agents[0]) addUnusualClients(scenario, book, agents[0], now);
  // Has its own dice, so that changes to the unusual calls don't shift the draws of the steps
  // below.
  addUnusualCalls(scenario, book, new Dice(318), now);
  fillJournal(scenario, book, agents, size, dice, now);
  addCampaignCalls(scenario, book, size.campaignCalls, dice, now);
  // Must come last, because the end of each user's last call is known only when all calls are in
  // the book.
  startStatusesAfterCalls(scenario, book);
  return scenario;
}
