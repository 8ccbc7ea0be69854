/*
 * Answers the web phone's sign-in request with a plain page that names the user of the posted
 * access token.
 */
import { html } from '../http/router.ts';
import { getFullName } from '../scenario/users.ts';
import { type Service } from '../service.ts';
import { markup } from './markup.ts';

/** Replaces the classic web phone with a page that only shows who is signed in. */
export function addWebPhoneRoutes({ router, scenario, tokens }: Service): void {
  router.on('POST', '/v4/webphone/Oauth/StartAdminAuth', ({ body }) => {
    // The body is form-encoded. A missing token becomes an empty string, so it takes the same path
    // as an unknown one.
    const token = new URLSearchParams(body.toString()).get('accessToken') ?? '';
    const user = scenario.users.get(tokens.read('access', token) ?? '');
    const greeting = user ? `Signed in as ${getFullName(user)}` : 'Sign in first';
    const page = markup`<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8" />
    <title>Web phone · Brevane</title>
    <link rel="stylesheet" href="/Panel/Content/section.css" />
  </head>
  <body>
    <h1>Web phone</h1>
    <p>${greeting}</p>
  </body>
</html>`;
    // The page is sent in both cases, and the status tells them apart: 200 with a user, 401
    // without.
    return { ...html(page.text), status: user ? 200 : 401 };
  });
}
