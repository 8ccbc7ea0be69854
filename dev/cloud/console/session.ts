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

export const signedInUser = (service: Service, request: CloudRequest): User | undefined =>
  findUser(service, request, 'session');

/** The user who has entered the password but not yet the code. */
export const pendingUser = (service: Service, request: CloudRequest): User | undefined =>
  findUser(service, request, 'pending');
