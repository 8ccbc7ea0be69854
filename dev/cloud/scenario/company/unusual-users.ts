import { type User } from '../users.ts';
import {
  analystRoleId,
  branchRoleId,
  formerRoleId,
  teamLeadRoleId,
  trainerRoleId,
} from './custom-roles.ts';

/** Unusual properties of some users, by the user's index. */
export const unusualUsers: Record<number, Partial<User>> = {
  2: { hasTwoFactor: true },
  // A new member who hasn't done any onboarding steps.
  3: { onboardingState: 1, emergencyAddress: null, avatar: null, lastLogin: null },
  5: { access: { all: false, calls: [], messages: [] } },
  6: { firstName: 'Maximiliana-Konstantina', lastName: 'Featherstonehaugh-Cholmondeley' },
  8: { isLegacy: true },
  9: { mayChangePassword: false },
  10: { passwordHelp: 'ResetPassword' },
  11: { emergencyAddress: null },
  14: { isLegacy: true },
  15: { roleId: teamLeadRoleId },
  16: { roleId: branchRoleId },
  19: { roleId: trainerRoleId },
  20: { roleId: analystRoleId },
  23: { isLegacy: true },
  // In the scenario "company", this member has left.
  41: { roleId: formerRoleId },
};
