import { type CloudRequest } from '../http/router.ts';
import { type User } from '../scenario/users.ts';
import { type Service } from '../service.ts';
import { cookieOf } from './cookies.ts';

const findUser = (
  { scenario, tokens }: Service,
  request: CloudRequest,
  kind: 'session' | 'pending',
): User | undefined => {
  const user = scenario.users.get(tokens.read(kind, cookieOf(request, kind)) ?? '');
  return user?.isDeleted ? undefined : user;
};

export const findSignedInUser = (service: Service, request: CloudRequest): User | undefined =>
  findUser(service, request, 'session');

/** Finds the user who has entered the password but not yet the code of the two-step login. */
export const findPendingUser = (service: Service, request: CloudRequest): User | undefined =>
  findUser(service, request, 'pending');
