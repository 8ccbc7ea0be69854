/*
 * Serves the login pages and hands signed-in users over to the application. State travels in
 * cookies: a correct password leads either straight to a `session` cookie or, for users with
 * two-factor login, to a `pending` cookie that opens the second-step pages. Those pages end in
 * `completeLogin`, which swaps `pending` for `session` and redirects to the application with a
 * fresh web token. The session also lets a manager open the application as another member and
 * return later. Changes to users and impersonations are kept in the shared scenario.
 */
import { join } from 'node:path';
import { requirePermission, memberRightsOf } from '../backend/member-rights.ts';
import { readFileAnswer } from '../http/files.ts';
import { type CloudAnswer, type CloudRequest, html, json, redirect } from '../http/router.ts';
import { getFullName, MIN_PASSWORD_LENGTH, type User } from '../scenario/users.ts';
import { offsetOf } from '../scenario/time-zones.ts';
import { type Service } from '../service.ts';
import { cookieOf, dropCookie, setCookie, setPageCookie } from './cookies.ts';
import { drawLoginPage, type LoginPage } from './login-page.ts';
import { addSectionRoutes } from './sections.ts';
import { findPendingUser, findSignedInUser } from './session.ts';
import { cultures, parseCulture, type Texts } from './texts.ts';
import { addWebPhoneRoutes } from './web-phone.ts';

/**
 * Three levels up from this folder is the project's root.
 */
const packages = join(import.meta.dirname, '../../../node_modules');
const fonts: Record<string, string> = {
  'inter.woff2': '@fontsource-variable/inter/files/inter-latin-wght-normal.woff2',
  'kanit.woff2': '@fontsource/kanit/files/kanit-latin-500-normal.woff2',
};

/** The two-step login accepts this code for every user. */
export const TWO_FACTOR_CODE = '135790';

/**
 * Draws a page in the language of the `culture` cookie. The callback receives the texts, so pages
 * are described without knowing the language.
 */
const showPage = (request: CloudRequest, draw: (texts: Texts) => LoginPage): CloudAnswer => {
  const culture = parseCulture(cookieOf(request, 'culture'));
  return html(drawLoginPage(draw(cultures[culture].texts), culture, request.path));
};

/**
 * Parses the body as a URL-encoded form. With an empty body, as in a GET request, `get` returns
 * null for any field.
 */
const formOf = ({ body }: CloudRequest): URLSearchParams => new URLSearchParams(body.toString());

/** Serves the web console, including the login pages that lead to the application. */
export function addConsoleRoutes(service: Service): void {
  const { router, scenario, tokens } = service;

  // The token goes into the query, and the application's route then moves it behind the "#":
  // `/ContactCenter/?webtoken=…` becomes `/ContactCenter/#/?webtoken=…`.
  const openApplication = (
    { origin }: CloudRequest,
    user: User,
    cookies: string[] = [],
  ): CloudAnswer =>
    redirect(`${origin}/ContactCenter/?webtoken=${tokens.issue('web', user.guid)}`, {
      'set-cookie': cookies,
    });

  const completeLogin = (request: CloudRequest, user: User): CloudAnswer => {
    const clock = cookieOf(request, 'clock');
    // The offset cookie is set only if the browser's clock differs from the user's time zone. An
    // empty value is ruled out first, because `Number` would turn it into 0, a real offset.
    const hasOtherClock = clock !== '' && Number(clock) !== offsetOf(user.timezone);
    return openApplication(request, user, [
      setCookie('session', tokens.issue('session', user.guid)),
      dropCookie('pending'),
      ...(hasOtherClock ? [setPageCookie('_bv_timezoneOffset', clock)] : []),
    ]);
  };

  // Shows the form again with the email filled in, but never the password. For an incomplete form
  // the error stands at the empty field: an email without a password marks just the password. A
  // wrong login gets one general error that doesn't tell which part was wrong.
  const showLogin = (request: CloudRequest, problem?: 'incomplete' | 'wrong'): CloudAnswer => {
    const email = formOf(request).get('email')?.trim() ?? '';
    const hasPassword = Boolean(formOf(request).get('password'));
    const isIncomplete = problem === 'incomplete';
    return showPage(request, (texts) => ({
      title: texts.signIn,
      hint: texts.signInHint,
      error: problem === 'wrong' ? texts.wrongLogin : null,
      fields: [
        {
          name: 'email',
          label: texts.email,
          type: 'email',
          value: email,
          error: isIncomplete && !email ? texts.enterEmail : null,
          autocomplete: 'username',
        },
        {
          name: 'password',
          label: texts.password,
          type: 'password',
          error: isIncomplete && !hasPassword ? texts.enterPassword : null,
          autocomplete: 'current-password',
        },
      ],
      submit: { label: texts.signIn, action: '/Panel/Login' },
    }));
  };

  /** Stops impersonating another member, and opens the application as the signed-in user. */
  const reopenApplication = (request: CloudRequest): CloudAnswer => {
    const user = findSignedInUser(service, request);
    if (!user) return redirect('/Panel/Login');
    scenario.settings.manager = null;
    // Ends only the impersonations started by this user, and those of other managers stay. The id
    // is stored as text, hence the conversion. A `Map` allows deleting entries during iteration.
    for (const [guid, { managerUserId }] of scenario.impersonators) {
      if (managerUserId === String(user.id)) scenario.impersonators.delete(guid);
    }
    return openApplication(request, user);
  };
  router.on('GET', '/Panel', reopenApplication);
  /** Lets a manager open the application as another member, whose id is passed as `UserId`. */
  router.on('GET', '/Panel/Manage/AuthRedirect', (request) => {
    const id = request.query.get('UserId');
    const manager = findSignedInUser(service, request);
    // Without an id, this acts like `/Panel` and returns to the user's own account. Without a
    // session, `reopenApplication` redirects to the login.
    if (id === null || !manager) return reopenApplication(request);
    const member = [...scenario.users.values()].find((user) => String(user.id) === id);
    if (!member || member.isDeleted) return json({ message: `There is no user ${id}` }, 404);
    requirePermission(memberRightsOf(scenario, manager).maySupervise(member));
    // The entry is stored under the member's guid, so a member has one impersonator at a time and
    // a later manager replaces the earlier one.
    scenario.impersonators.set(member.guid, {
      managerRole: manager.roleId,
      managerUserId: String(manager.id),
      managerName: getFullName(manager),
    });
    // The web token belongs to the member, but no cookie is set. The session stays the manager's,
    // which is how `/Panel` finds the way back.
    return openApplication(request, member);
  });

  router.on('GET', '/Panel/Login', (request) => showLogin(request));

  // Shows the login page and also ends the session by dropping its cookie.
  router.on('GET', '/Panel/Login/Redirect', (request) => {
    const page = showLogin(request);
    return { ...page, headers: { ...page.headers, 'set-cookie': dropCookie('session') } };
  });

  router.on('POST', '/Panel/Login', (request) => {
    const form = formOf(request);
    // The email is trimmed and put in lower case, then compared exactly, so stored emails must be
    // in lower case to match. The password is taken as typed.
    const email = form.get('email')?.trim().toLowerCase();
    const password = form.get('password');
    if (!email || !password) return showLogin(request, 'incomplete');
    const user = [...scenario.users.values()].find(
      (candidate) => candidate.email === email && !candidate.isDeleted,
    );
    // This also covers an unknown email: the missing user's password is undefined, which never
    // equals the entered text.
    if (user?.password !== password) return showLogin(request, 'wrong');
    if (!user.hasTwoFactor) return completeLogin(request, user);
    // No session is issued yet. The `pending` cookie only proves that the password was correct.
    return redirect('/Panel/Login/2fa', {
      'set-cookie': setCookie('pending', tokens.issue('pending', user.guid)),
    });
  });

  router.on('GET', '/Panel/Login/Culture', ({ query }) => {
    const returnUrl = query.get('returnUrl') ?? '';
    // Only login pages are accepted as the way back: `/Panel/Login/2fa` passes, while
    // `/Panel/Logins` or an address on another host leads to the first login page.
    return redirect(/^\/Panel\/Login(\/|$)/.test(returnUrl) ? returnUrl : '/Panel/Login', {
      'set-cookie': setCookie('culture', parseCulture(query.get('culture'))),
    });
  });

  const showCode = (request: CloudRequest, { isWrong = false } = {}): CloudAnswer =>
    showPage(request, (texts) => ({
      title: texts.twoFactor,
      hint: texts.twoFactorHint,
      fields: [
        {
          name: 'code',
          label: texts.code,
          type: 'text',
          error: isWrong ? texts.wrongCode : null,
          autocomplete: 'one-time-code',
        },
      ],
      submit: { label: texts.confirm, action: '/Panel/Login/2fa' },
      link: { label: texts.noAuthenticator, href: '/Panel/Login/2fa-reset-request' },
    }));

  /** Registers a page for users who have entered their password, but not the two-factor code. */
  const onSecondStep = (
    method: string,
    path: string,
    handler: (request: CloudRequest, user: User) => CloudAnswer,
  ): void =>
    router.on(method, path, (request) => {
      // The user is looked up again for each request, so handlers get the current data, including
      // changes made by an earlier step.
      const user = findPendingUser(service, request);
      return user ? handler(request, user) : redirect('/Panel/Login');
    });

  onSecondStep('GET', '/Panel/Login/2fa', (request) => showCode(request));
  // A wrong code leaves the `pending` cookie alone, so the user can try again without entering the
  // password.
  onSecondStep('POST', '/Panel/Login/2fa', (request, user) =>
    formOf(request).get('code')?.trim() === TWO_FACTOR_CODE
      ? completeLogin(request, user)
      : showCode(request, { isWrong: true }),
  );

  onSecondStep('GET', '/Panel/Login/2fa-reset-request', (request) =>
    showPage(request, (texts) => ({
      title: texts.reset,
      hint: texts.resetHint,
      submit: { label: texts.sendLink, action: '/Panel/Login/2fa-reset-request' },
      link: { label: texts.back, href: '/Panel/Login' },
    })),
  );
  // No message is sent. The page itself links to the next step.
  onSecondStep('POST', '/Panel/Login/2fa-reset-request', (request) =>
    showPage(request, (texts) => ({
      title: texts.linkSent,
      hint: texts.linkSentHint,
      next: { label: texts.openLink, href: '/Panel/Login/2fa-reset' },
    })),
  );
  onSecondStep('GET', '/Panel/Login/2fa-reset', (request) =>
    showPage(request, (texts) => ({
      title: texts.turnOff,
      hint: texts.turnOffHint,
      submit: { label: texts.turnOffButton, action: '/Panel/Login/2fa-reset-confirm' },
      link: { label: texts.back, href: '/Panel/Login' },
    })),
  );
  onSecondStep('POST', '/Panel/Login/2fa-reset-confirm', (request, user) => {
    // The `pending` cookie stays valid here, because the confirmation and the new password are
    // still second-step pages.
    scenario.users.set(user.guid, { ...user, hasTwoFactor: false });
    return redirect(request.path); // Opens a page that can be reloaded in another language.
  });
  onSecondStep('GET', '/Panel/Login/2fa-reset-confirm', (request) =>
    showPage(request, (texts) => ({
      title: texts.turnedOff,
      hint: texts.turnedOffHint,
      next: { label: texts.continue, href: '/Panel/Login/2fa-new-password' },
    })),
  );

  const showNewPassword = (request: CloudRequest, { isTooShort = false } = {}): CloudAnswer =>
    showPage(request, (texts) => ({
      title: texts.newPassword,
      hint: texts.turnedOffHint,
      fields: [
        {
          name: 'password',
          label: texts.newPassword,
          type: 'password',
          hint: texts.newPasswordHint,
          error: isTooShort ? texts.shortPassword : null,
          autocomplete: 'new-password',
        },
      ],
      submit: { label: texts.savePassword, action: '/Panel/Login/2fa-new-password' },
    }));
  onSecondStep('GET', '/Panel/Login/2fa-new-password', (request) => showNewPassword(request));
  onSecondStep('POST', '/Panel/Login/2fa-new-password', (request, user) => {
    const password = formOf(request).get('password') ?? '';
    // A password that is too short is not stored, and the form appears again with an error.
    if (password.length < MIN_PASSWORD_LENGTH)
      return showNewPassword(request, { isTooShort: true });
    scenario.users.set(user.guid, { ...user, password });
    // `user` still holds the old password at this point, which doesn't matter because
    // `completeLogin` uses only the guid and the time zone.
    return completeLogin(request, user);
  });

  router.on('GET', '/Panel/Content/:file', async ({ params: { file = '' } }) => {
    const font = fonts[file];
    // Names listed in `fonts` are read from the installed packages, and other names from the
    // `content` folder beside this module. Browsers may keep either kind for an hour (3600
    // seconds).
    const answer = font
      ? await readFileAnswer(packages, font)
      : await readFileAnswer(join(import.meta.dirname, 'content'), file);
    if (!answer) return json({ message: `There is no ${file}` }, 404);
    return { ...answer, headers: { ...answer.headers, 'cache-control': 'max-age=3600' } };
  });

  addSectionRoutes(service);
  addWebPhoneRoutes(service);
}
