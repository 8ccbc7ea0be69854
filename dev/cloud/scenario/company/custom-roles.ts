/*
 * Builds the set of roles for the sample company from the default roles, a list of custom roles
 * and any number of numbered team roles. Custom and team roles state only what differs from the
 * agent role, and `createRoles` fills in the rest. The ids are fixed, so other modules can refer
 * to a custom role by its exported id.
 */
import { defaultRoles, type Role } from '../roles.ts';

/**
 * Throws while the module loads if a default role is gone, instead of creating roles with missing
 * rights.
 */
const findDefault = (id: string): Role => {
  const role = defaultRoles.find((candidate) => candidate.id === id);
  if (!role) throw new Error(`There is no role ${id}`);
  return role;
};
const agentRole = findDefault('TenantAgent');
const managerRole = findDefault('TenantManager');

/**
 * Pads the place to four digits, so place 1 ends in 0001 and place 100 in 0100.
 */
const toId = (place: number): string =>
  `7c1d2f60-58b4-4a0e-9a41-0c6f5b7e${String(place).padStart(4, '0')}`;
export const seniorAgentRoleId = toId(1);
/** Members with this role can edit roles, but can assign only a few rights. */
export const teamLeadRoleId = toId(2);
export const branchRoleId = toId(3);
export const trainerRoleId = toId(4);
export const analystRoleId = toId(5);
export const formerRoleId = toId(6);

/**
 * A property given here replaces the agent's value as a whole; nested objects aren't merged.
 */
const customRoles: (Partial<Role> & Pick<Role, 'id' | 'name'>)[] = [
  {
    id: seniorAgentRoleId,
    name: 'Senior agent',
    calls: { scope: 'all', numbers: [] },
    interactions: ['viewAll'],
    media: ['viewAll'],
    reports: ['viewBasic'],
  },
  {
    id: teamLeadRoleId,
    name: 'Team lead',
    supervisorWorkplace: ['full'],
    calls: { scope: 'callingGroup', numbers: [] },
    reports: ['viewBasic'],
    businessNumbers: ['view', 'edit'],
    users: { forRoles: ['agent', 'custom'], operations: ['view', 'edit'] },
    groups: ['edit'],
    roles: ['edit'],
    statuses: ['view'],
  },
  {
    id: branchRoleId,
    name: 'Branch office',
    calls: { scope: 'specificNumbers', numbers: ['+12145550118', '+17135550163'] },
    formerNumbers: ['+15125550177', '+15125550109'],
    media: ['viewAll'],
  },
  {
    // Can edit agents, but no other members.
    id: trainerRoleId,
    name: 'Trainer',
    users: { forRoles: ['agent'], operations: ['view', 'edit', 'invite'] },
  },
  {
    // This version of the application doesn't know about the rights "schedule" and "audit".
    id: analystRoleId,
    name: 'Analyst',
    reports: ['viewAll', 'export', 'schedule'],
    account: ['view', 'audit'],
  },
  { id: formerRoleId, name: 'Door-to-door sales' },
  { id: toId(7), name: 'Weekend and public holiday standby for emergencies in all branches' },
  { ...managerRole, id: toId(8), name: 'Deputy manager', isDefault: false },
];

/** Creates all roles. Custom roles have an agent's rights, except where they define their own. */
export function createRoles(teamCount: number): Map<string, Role> {
  // Team ids start at place 100, which keeps them apart from the low places of the custom roles.
  const teamRoles = Array.from({ length: teamCount }, (_, index) => ({
    id: toId(index + 100),
    name: `Team ${index + 1}`,
  }));
  // The order of the spreads matters: `changes` comes last and wins, even over `isDefault: false`.
  // That is why the deputy manager, a copy of a default role, has to set `isDefault` again.
  const roles = [
    ...defaultRoles,
    ...[...customRoles, ...teamRoles].map((changes) => ({
      ...agentRole,
      isDefault: false,
      ...changes,
    })),
  ];
  // The spreads copy only the top level, so roles would share nested arrays and objects. The clone
  // lets one role be edited without changing the others or the constants above.
  return new Map(roles.map((role) => [role.id, structuredClone(role)]));
}
