import { type User } from '../users.ts';

/** What is different about some members of the company, by their place in it. */
export const unusualUsers: Record<number, Partial<User>> = {
  // The first day: no step of the onboarding is done.
  3: { onboardingState: 1, emergencyAddress: null, avatar: null, lastLogin: null },
  5: { access: { all: false, calls: [], messages: [] } },
  6: { firstName: 'Maximiliana-Konstantina', lastName: 'Featherstonehaugh-Cholmondeley' },
};
