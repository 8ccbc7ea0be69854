/*
 * Adds the route where clients trade a token for a fresh pair of access and refresh tokens. The
 * grant type decides where the given token is read from, and the user it names must still exist.
 */
import { type CloudRequest, json, Refusal } from '../http/router.ts';
import { type Service } from '../service.ts';

/** Exchanges a web token or a refresh token for a new access token. */
export function addTokenRoutes({ router, scenario, tokens }: Service): void {
  const readUserGuid = ({ headers, body }: CloudRequest): string | null => {
    const form = new URLSearchParams(body.toString('utf8'));
    // A web token comes in a header and a refresh token in the form. A missing one becomes an
    // empty string, which fails the signature check and leads to a 401.
    switch (form.get('grant_type')) {
      case 'web_token':
        return tokens.read('web', String(headers['x-api-webtoken'] ?? ''));
      case 'refresh_token':
        return tokens.read('refresh', form.get('refresh_token') ?? '');
      default:
        throw new Refusal(400, { error: 'unsupported_grant_type' });
    }
  };

  router.on('POST', '/v4/auth/token', (request) => {
    const userGuid = readUserGuid(request);
    if (!userGuid) throw new Refusal(401, { error: 'invalid_grant' });
    const user = scenario.users.get(userGuid);
    // Signed tokens outlive the deletion of their user, so the account has to be checked
    // separately.
    if (!user || user.isDeleted) throw new Refusal(403, { error: 'access_denied' });
    return json({
      access_token: tokens.issue('access', userGuid),
      refresh_token: tokens.issue('refresh', userGuid),
      expires_in: tokens.accessLifetimeInSec,
    });
  });
}
