/*
 * Builds the company's own side of the scenario: business numbers, users, their phone lines and
 * the workgroups. `createUsers` has to run before `createLines` and `createWorkgroups`, which
 * refer to users by guid. Names, roles and addresses follow from a user's index, while guids and
 * the last login are drawn. The dice keep their state between draws, so adding, removing or
 * reordering a draw changes everything drawn after it.
 */
import { type BusinessNumber, type Line, type Workgroup } from '../scenario.ts';
import { type EmergencyAddress, everyNumber, type NumberAccess, type User } from '../users.ts';
import { areaCodes } from './clients.ts';
import { seniorAgentRoleId } from './custom-roles.ts';
import { type Dice } from './dice.ts';
import { firstNames, lastNames } from './names.ts';
import { unusualUsers } from './unusual-users.ts';

const DAY_IN_MS = 24 * 3600_000;
const HOUR_IN_MS = 3600_000;
const HIGHEST_EXTENSION = 999;
const ALL_STEPS_DONE = 3;

export const createBusinessNumber = (
  number: string,
  label: string,
  { isMessaging = true } = {},
): BusinessNumber => ({
  number,
  label,
  isTollFree: number.startsWith('+1800'),
  isMessaging,
  isMms: isMessaging,
  deletedAt: null,
});

/** A business number that the company deleted yesterday. */
export const FORMER_NUMBER = '+15125550109';

/**
 * The order matters: `branchNumbers` finds Dallas and Houston by their positions 2 and 3.
 */
export const businessNumbers: BusinessNumber[] = [
  createBusinessNumber('+15125550100', 'Austin main line'),
  createBusinessNumber('+18005550142', 'Service hotline'),
  createBusinessNumber('+12145550118', 'Dallas branch'),
  { ...createBusinessNumber('+17135550163', 'Houston branch'), isMms: false },
  createBusinessNumber('+12105550127', 'San Antonio, New Braunfels and the Hill Country', {
    isMessaging: false,
  }),
  createBusinessNumber('+15125550177', 'Maintenance plans'),
  createBusinessNumber(FORMER_NUMBER, 'Old Austin office'),
];

/** Returns the `businessNumbers`, followed by generated numbers from all regions. */
export const createNumbers = (count: number, now: Date): BusinessNumber[] =>
  Array.from({ length: count }, (_, index) => {
    const businessNumber = businessNumbers[index];
    // Set here and not in `businessNumbers`, because the date depends on `now`.
    const deletedAt =
      businessNumber?.number === FORMER_NUMBER ? new Date(now.getTime() - DAY_IN_MS) : null;
    if (businessNumber) return { ...businessNumber, deletedAt };
    const areaCode = areaCodes[index % areaCodes.length];
    const line = String(1000 + index);
    return createBusinessNumber(`+1${areaCode}556${line}`, `Region ${areaCode}, line ${line}`);
  });

/** This many users are reserved for developers and tests. The simulation gives them no calls. */
export const SIGNED_IN_USERS = 6;

/**
 * Users with an even index get the Dallas branch, the others Houston, both along with the Austin
 * main line.
 */
const branchNumbers = (index: number): NumberAccess => {
  const branch = businessNumbers[2 + (index % 2)]?.number ?? '';
  return { all: false, calls: ['+15125550100', branch], messages: ['+15125550100', branch] };
};

/**
 * The first three users are an administrator, an agent and a manager, because developers usually
 * sign in as one of them.
 */
const roleOf = (index: number): string => {
  if (index === 0 || index === 12) return 'TenantAdmin';
  // This check comes before the one for senior agents: user 40 fits both (40 % 9 = 4 and 40 % 11 =
  // 7) and becomes a manager.
  if (index === 2 || index % 9 === 4) return 'TenantManager';
  return index % 11 === 7 ? seniorAgentRoleId : 'TenantAgent';
};

const streets = ['Bluebonnet Lane', 'Congress Avenue', 'Pecan Street', 'Barton Springs Road'];
const addressOf = (index: number): EmergencyAddress => ({
  house_number: String(100 + index * 7),
  street_name: streets[index % streets.length] ?? '',
  address_line_2: '',
  city: 'Austin',
  state_code: 'TX',
  zip: String(78701 + (index % 40)),
  country: 'US',
});

function createUser(index: number, dice: Dice, now: Date): User {
  const round = Math.floor(index / firstNames.length);
  const firstName = firstNames[index % firstNames.length] ?? '';
  // The round keeps full names apart when the first names start over. User 0 is Nora Whitfield;
  // user 102 is Nora again, but with the last name at (714 + 1) % 106 = 79, Oduya.
  const lastName = lastNames[(index * 7 + round) % lastNames.length] ?? '';
  const roleId = roleOf(index);
  const address = `${firstName}.${lastName}`.toLowerCase();
  // User 898 gets 999, the last extension. Users after that have none.
  const extension = 101 + index;
  return {
    id: 4100 + index,
    guid: dice.guid(),
    email: `${address}@cedarfinch.example`,
    password: 'brevane',
    hasTwoFactor: false,
    firstName,
    lastName,
    extension: extension <= HIGHEST_EXTENSION ? String(extension) : '',
    phones: dice.chance(0.6) ? [`+1737555${String(index % 10_000).padStart(4, '0')}`] : [],
    roleId,
    access: roleId === 'TenantAgent' ? branchNumbers(index) : everyNumber,
    timezone: dice.chance(0.85) ? 'America/Chicago' : 'America/Denver',
    emergencyAddress: addressOf(index),
    isOutsideUs: false,
    avatar: 'drawn',
    ringtone: '00_Ringtone_Default.mp3',
    onboardingState: ALL_STEPS_DONE,
    createdAt: new Date(now.getTime() - dice.whole(90, 1400) * DAY_IN_MS),
    lastLogin: new Date(now.getTime() - dice.whole(1, 96) * HOUR_IN_MS),
    isDeleted: false,
    isLegacy: false,
    mayChangePassword: true,
    passwordHelp: 'SetPassword',
  };
}

/** Creates `count` users, and two more who have left the company. */
export function createUsers(count: number, dice: Dice, now: Date): User[] {
  return Array.from({ length: count + 2 }, (_, index) => {
    // The overrides are applied after all draws, so they don't shift the dice for later users.
    // Values derived before stay: user 6 gets a longer name but keeps the e-mail address made from
    // the generated one.
    const user = { ...createUser(index, dice, now), ...unusualUsers[index] };
    const isFormerUser = index >= count;
    return isFormerUser ? { ...user, isDeleted: true, lastLogin: null } : user;
  });
}

export const createLines = (users: User[], dice: Dice): Line[] =>
  users.map(({ guid, id }) => ({
    sipUser: `line${id}`,
    sipPassword: dice.guid(),
    userGuid: guid,
  }));

/**
 * Deals the users who haven't left out in turn: the one at index 6 joins workgroup 6 % 5 = 1,
 * "Sales".
 */
export function createWorkgroups(users: User[], dice: Dice): Workgroup[] {
  const names = ['Service desk', 'Sales', 'Emergency line', 'Maintenance plans', 'Billing'];
  const agents = users.filter(({ isDeleted }) => !isDeleted);
  return names.map((name, index) => ({
    id: 71 + index,
    guid: dice.guid(),
    name,
    memberGuids: agents
      .filter((_, agentIndex) => {
        const isInEveryWorkgroup = agentIndex === 0;
        return isInEveryWorkgroup || agentIndex % names.length === index;
      })
      .map(({ guid }) => guid),
  }));
}
