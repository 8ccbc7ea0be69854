import { type Tokens } from './backend/tokens.ts';
import { type CloudAnswer, type CloudRequest, Refusal, type Router } from './http/router.ts';
import { type Scenario } from './scenario/scenario.ts';
import { type User } from './scenario/users.ts';

/** What every part of the cloud needs to handle requests. */
export type Service = { router: Router; scenario: Scenario; tokens: Tokens };

type UserHandler = (request: CloudRequest, user: User) => CloudAnswer | Promise<CloudAnswer>;

/** Wraps a handler so that it runs only for requests with a valid access token. */
function requireLogin({ scenario, tokens }: Service, handler: UserHandler) {
  return (request: CloudRequest): CloudAnswer | Promise<CloudAnswer> => {
    const [scheme, token = ''] = (request.headers.authorization ?? '').split(' ');
    const userGuid = scheme === 'Bearer' ? tokens.read('access', token) : null;
    const user = scenario.users.get(userGuid ?? '');
    if (!user || user.isDeleted) throw new Refusal(401, { message: 'Sign in first' });
    return handler(request, user);
  };
}

/** Registers a handler for requests that only signed-in users can send. */
export const addRoute = (
  service: Service,
  method: string,
  path: string,
  handler: UserHandler,
): void => service.router.on(method, path, requireLogin(service, handler));
