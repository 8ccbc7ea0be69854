/*
 * Builds a scenario in memory for one sample company of 40 users, each with a role, number access
 * and a SIP line, plus six business numbers and no calls yet. createCompany creates the users in
 * index order, derives the lines from them and puts both into maps. The random values come from
 * one Dice, so the order of the draws decides which user gets which value.
 */
import { EventEmitter } from 'node:events';
import { Dice } from './dice.ts';
import { firstNames, lastNames } from './names.ts';
import { defaultRoles } from './roles.ts';
import { type BusinessNumber, type NumberAccess, type Scenario, type User } from './scenario.ts';

const DAY_IN_MS = 24 * 3600_000;

/**
 * The order matters, because branchNumbers picks entries 2 to 4 by position.
 */
const numbers: Omit<BusinessNumber, 'deletedAt'>[] = [
  { number: '+15125550100', label: 'Austin main line', isTollFree: false, isMessaging: true },
  { number: '+18005550142', label: 'Service hotline', isTollFree: true, isMessaging: true },
  { number: '+12145550118', label: 'Dallas branch', isTollFree: false, isMessaging: true },
  { number: '+17135550163', label: 'Houston branch', isTollFree: false, isMessaging: true },
  { number: '+12105550127', label: 'San Antonio branch', isTollFree: false, isMessaging: false },
  { number: '+15125550177', label: 'Maintenance plans', isTollFree: false, isMessaging: true },
];

/**
 * Administrators and managers share this one object, so a change in place would affect all of
 * them.
 */
const everyNumber: NumberAccess = { all: true, calls: [], messages: [] };
/**
 * Gives an agent the main line and one of three branches. Index 4 gives 4 % 3 = 1, so entry 3, the
 * Houston branch. Calls and messages share one array.
 */
const branchNumbers = (index: number): NumberAccess => {
  const own = ['+15125550100', numbers[2 + (index % 3)]?.number ?? '+18005550142'];
  return { all: false, calls: own, messages: own };
};

/** The first three are who a person or a test signs in as: an administrator, an agent, and one with two-factor login. */
const roleOf = (index: number): string => {
  // Among 40 users, indexes 2, 4, 13, 22 and 31 become managers.
  if (index === 0 || index === 12) return 'TenantAdmin';
  return index === 2 || index % 9 === 4 ? 'TenantManager' : 'TenantAgent';
};

function createUser(index: number, dice: Dice, now: Date): User {
  const firstName = firstNames[index % firstNames.length] ?? '';
  // The extra step after each pass through the first names pairs a repeated first name with a
  // different position in the last names.
  const lastName =
    lastNames[(index * 7 + Math.floor(index / firstNames.length)) % lastNames.length] ?? '';
  const roleId = roleOf(index);
  return {
    id: 4100 + index,
    guid: dice.guid(),
    email: `${firstName}.${lastName}@cedarfinch.example`.toLowerCase(),
    password: 'brevane',
    hasTwoFactor: index === 2,
    firstName,
    lastName,
    extension: String(101 + index),
    phones: dice.chance(0.6) ? [`+1512555${String(200 + index).padStart(4, '0')}`] : [],
    roleId,
    access: roleId === 'TenantAgent' ? branchNumbers(index) : everyNumber,
    timezone: dice.chance(0.85) ? 'America/Chicago' : 'America/Denver',
    ringtone: '00_Ringtone_Default.mp3',
    onboardingState: 3,
    createdAt: new Date(now.getTime() - dice.whole(90, 1400) * DAY_IN_MS),
    lastLogin: new Date(now.getTime() - dice.whole(1, 96) * 3600_000),
    isDeleted: false,
  };
}

/** Cedar & Finch, a home-services company in Texas with a contact centre of 40 people. */
export function createCompany(now = new Date()): Scenario {
  const dice = new Dice(2026);
  const users = Array.from({ length: 40 }, (_, index) => createUser(index, dice, now));
  const lines = users.map(({ guid, extension }) => ({
    sipUser: `line${extension}`,
    sipPassword: dice.guid(),
    userGuid: guid,
  }));
  // Roles and numbers are copied, so that changes in a scenario don't reach the shared defaults.
  return {
    events: new EventEmitter(),
    tenant: {
      id: dice.guid(),
      idx: 318,
      accountName: 'Cedar & Finch Home Services',
      plan: 'Contact Center Pro',
      createdAt: new Date(now.getTime() - 1400 * DAY_IN_MS),
    },
    users: new Map(users.map((user) => [user.guid, user])),
    roles: new Map(defaultRoles.map((role) => [role.id, structuredClone(role)])),
    numbers: new Map(numbers.map((number) => [number.number, { ...number, deletedAt: null }])),
    lines: new Map(lines.map((line) => [line.sipUser, line])),
    calls: new Map(),
    telephony: { id: 'cf-318', nodeId: 'node-1', proxies: [] },
  };
}
