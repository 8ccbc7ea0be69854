/*
 * Runs a small route tree with the app's real guards in Angular's router test harness, while the
 * configuration, the desktop host and the move to another address are replaced by fakes. A test
 * describes the user's circumstances in a `Situation`, passes them to `open`, and checks the URL
 * where the router ends or the address given to `goTo`. Web storage outlives a reset of the
 * testing module, so several `open` calls with resets between them play successive starts of the
 * app in the same browser tab.
 */
import { Location } from '@angular/common';
import { HttpErrorResponse } from '@angular/common/http';
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { RouterTestingHarness } from '@angular/router/testing';
import { fake } from '@core/testing/fake';
import { of } from 'rxjs';
import { ACCESS_CONTROL_CONFIG } from '../access-control/access-control.config';
import { type OnboardingState, type ManagerInfo } from '../config/config-document.model';
import { AuthService } from '../auth/auth.service';
import { ConfigStateQuery } from '../config/config-state.query';
import { LocationService } from '../platform/location.service';
import { IPC_PLATFORM } from '../platform/window';
import { AuthGuard, readAddress } from './auth.guard';
import { DesktopNavigationGuard } from './desktop-navigation.guard';
import { LogoutService } from './logout.service';
import { OnboardingGuard } from './onboarding.guard';
import { RedirectionGuardFn, SupervisorWorkplaceGuard } from './workplace.guards';

@Component({ selector: 'app-page', template: '' })
class PageComponent {}

const page = (path: string) => ({ path, component: PageComponent });
/**
 * Holds the address seen at each load of the agent page's code. The tests share it, so a test that
 * reads it has to empty it first.
 */
const addressesWhileLoading: string[] = [];
/**
 * `onboarding` stays outside the branch with `OnboardingGuard`; inside it, a new user's redirect
 * would meet the same guard again and never arrive. The wildcard comes last in its branch, because
 * the router takes the first match and `**` would hide the routes after it.
 */
const routes = [
  {
    path: '',
    canMatch: [readAddress],
    canActivate: [AuthGuard],
    children: [
      { path: 'onboarding', children: [page('**')] },
      {
        path: '',
        canActivateChild: [OnboardingGuard],
        children: [
          {
            path: 'agent',
            loadChildren: () => {
              addressesWhileLoading.push(TestBed.inject(Location).path());
              return [page('')];
            },
          },
          { ...page('supervisor'), canActivate: [SupervisorWorkplaceGuard] },
          { path: 'legacy', canMatch: [DesktopNavigationGuard], children: [page('**')] },
          { ...page('**'), canActivate: [RedirectionGuardFn] },
        ],
      },
    ],
  },
];

/**
 * Fields left out describe a logged-in browser user with both workplaces. `onboardingState` is
 * then 0, which sends nobody to the onboarding, whereas 1 leads to the welcome page and 2 to a
 * later step.
 */
type Situation = {
  scope?: string;
  onboardingState?: OnboardingState;
  managerInfo?: Partial<ManagerInfo>;
  error?: unknown;
  isDesktop?: boolean;
  isLoggedIn?: boolean;
};
const both = 'contactcenter:agent.view contactcenter:supervisor.view';
const agent = 'contactcenter:agent.view';
const panel = 'https://console.test/Panel';
const loginForm = 'https://console.test/Panel/Login/Redirect';
const [goTo, init, navigationDeclined] = [vi.fn(), vi.fn(), vi.fn()];

/**
 * Returns the URL after all redirects. A second call in the same test needs
 * `TestBed.resetTestingModule()` before it, because a module that is in use can't be configured
 * again.
 */
async function open(url: string, situation: Situation): Promise<string> {
  const { scope = both, onboardingState = 0, managerInfo, error, isDesktop } = situation;
  const configStateQuery = {
    getAccessControl: async () => {
      if (error) throw error;
    },
    $onboardingInfo: of({ onboardingState }),
    $managerInfo: of(managerInfo),
    getValue: () => ({ profile: { userGuid: 'ann' } }),
  };
  const platform = isDesktop ? { type: 'Desktop', init, navigationDeclined } : null;
  TestBed.configureTestingModule({
    providers: [
      provideRouter(routes),
      fake(ACCESS_CONTROL_CONFIG, { scope }),
      { provide: ConfigStateQuery, useValue: configStateQuery },
      fake(LocationService, { goTo }),
      { provide: IPC_PLATFORM, useValue: platform },
    ],
  });
  const expDate = new Date(Date.now() + 60_000);
  // The token must be settled before `create`, which already runs the guards. Only an explicit
  // `false` removes it; otherwise, a token that is valid for one minute is stored.
  if (situation.isLoggedIn === false) TestBed.inject(AuthService).forgetTokens();
  else localStorage.setItem('access-token', JSON.stringify({ value: 'token', expDate }));
  await RouterTestingHarness.create(url);
  return TestBed.inject(Router).url;
}

beforeEach(() => {
  // `goTo`, `init` and `navigationDeclined` are created once for all tests, so calls from one test
  // would count in the next.
  vi.clearAllMocks();
  sessionStorage.clear();
  localStorage.clear();
  vi.spyOn(console, 'log').mockReturnValue();
  vi.spyOn(console, 'error').mockReturnValue();
});

it.each<[string, string, Situation, string]>([
  ['sends supervisors to the supervisor workplace', '/nowhere', {}, '/supervisor'],
  ['sends agents to the agent workplace', '/nowhere', { scope: agent }, '/agent'],
  ["doesn't let agents open the supervisor workplace", '/supervisor', { scope: agent }, '/agent'],
  ['sends new users to the welcome page', '/agent', { onboardingState: 1 }, '/onboarding/welcome'],
  [
    'sends users to the next step of the onboarding',
    '/agent',
    { onboardingState: 2 },
    '/onboarding/steps/emergency',
  ],
  [
    "doesn't send managers to a user's onboarding",
    '/agent',
    { onboardingState: 1, managerInfo: {} },
    '/agent',
  ],
  ['opens pages of the web console in a browser', '/legacy/account', {}, '/legacy/account'],
  [
    'removes the web token from the address',
    '/agent?webtoken=t&tab=Recent#new',
    {},
    '/agent?tab=Recent',
  ],
])('%s', async (_, url, situation, expected) => {
  expect(await open(url, situation)).toBe(expected);
  expect(goTo).not.toHaveBeenCalled();
});

it("removes the web token from the address before the page's code loads", async () => {
  addressesWhileLoading.length = 0;
  await open('/agent?webtoken=t&tab=Recent', {});
  expect(addressesWhileLoading).toEqual(['/agent?tab=Recent']);
});

it('notifies the desktop host when the page opens, and lets it open pages of the web console', async () => {
  await open('/agent', { isDesktop: true });
  expect(init).toHaveBeenCalledWith('app');
  // The host receives the address and the router gives up the navigation, so the URL remains
  // `/agent`.
  await TestBed.inject(Router).navigateByUrl('/legacy/account');
  expect(navigationDeclined).toHaveBeenCalledWith('/legacy/account');
  expect(TestBed.inject(Router).url).toBe('/agent');
});

it('returns to the route from before the login, but only after the first login', async () => {
  await open('/legacy/account?tab=1', { isLoggedIn: false });
  TestBed.resetTestingModule();
  // The address from the attempt without tokens wins over `/agent`. The third start shows that it
  // is used only once.
  expect(await open('/agent?webtoken=t', {})).toBe('/legacy/account?tab=1');
  TestBed.resetTestingModule();
  expect(await open('/agent?webtoken=t', {})).toBe('/agent');
});

it('asks for a password at each start after a log-out, until the user has logged in again', async () => {
  await open('/legacy/account', {});
  await TestBed.inject(LogoutService).logOut();
  // `goTo` is a mock, so the page doesn't really close. This event plays the closing, which is
  // when the session ends.
  window.dispatchEvent(new PageTransitionEvent('pagehide'));
  // The second start shows that the first one doesn't use up the request for a password.
  for (let start = 0; start < 2; start++) {
    TestBed.resetTestingModule();
    goTo.mockClear();
    await open('/', { isLoggedIn: false });
    await vi.waitFor(() => expect(goTo).toHaveBeenCalledWith(loginForm), { timeout: 3000 });
  }
  TestBed.resetTestingModule();
  expect(await open('/agent?webtoken=t', {})).toBe('/agent');
  TestBed.resetTestingModule();
  goTo.mockClear();
  // After the login, a start without tokens leads to the panel again instead of the login form.
  await open('/', { isLoggedIn: false });
  await vi.waitFor(() => expect(goTo).toHaveBeenCalledWith(panel));
});

it('asks for a password even if the page was too busy to end the session after a log-out', async () => {
  await open('/agent', {});
  await TestBed.inject(LogoutService).logOut(); // No "pagehide" event follows
  TestBed.resetTestingModule();
  goTo.mockClear();
  // `open` stores a valid token, yet the start leads to the login form: the log-out recorded
  // before the page was left is enough.
  await open('/agent', {});
  await vi.waitFor(() => expect(goTo).toHaveBeenCalledWith(loginForm));
});

it('ends the session if the user opens another page while the login page is still loading', async () => {
  await open('/agent', {});
  await TestBed.inject(LogoutService).logOut();
  await TestBed.inject(Router).navigateByUrl('/supervisor');
  expect(TestBed.inject(AuthService).canGetAccessToken()).toBe(false);
});

it('a second click on "Log out" does not cancel the first', async () => {
  await open('/agent', {});
  await TestBed.inject(LogoutService).logOut();
  // The first call has already finished, so `singleFlight` can't absorb this one. `isLeaving`
  // stops it, which `LogoutService` sets only where `window.navigation` exists.
  await TestBed.inject(LogoutService).logOut();
  expect(goTo).toHaveBeenCalledOnce();
});

it.each<[string, Situation, string, string?]>([
  ['a start without tokens', { isLoggedIn: false }, panel],
  ['a user without rights', { scope: 'reports.full' }, panel],
  ['a login without rights', { scope: 'reports.full' }, loginForm, '/agent?webtoken=t'],
  ['a failed start', { error: new Error('offline') }, panel],
  ['a refused token', { error: new HttpErrorResponse({ status: 401 }) }, loginForm],
])('leaves the page for a login after %s', async (_, situation, expected, url = '/agent') => {
  await open(url, situation);
  await vi.waitFor(() => expect(goTo).toHaveBeenCalledWith(expected), { timeout: 3000 });
  expect(init).not.toHaveBeenCalled();
});

it("delays the next login if the page fails after a login, but not after the user's reload", async () => {
  const start = async (url: string) => {
    TestBed.resetTestingModule();
    goTo.mockClear();
    await open(url, { error: new Error('out of order') });
  };
  sessionStorage.setItem('failed_logins', '3');
  await start('/agent?webtoken=t');
  // `waitFor` gives up after one second by default, so its rejection proves that no login was
  // opened in that time.
  await expect(vi.waitFor(() => expect(goTo).toHaveBeenCalled())).rejects.toThrow();
  // Without `webtoken`, the start counts as a reload, and `goTo` has been called by the time
  // `open` returns.
  await start('/agent');
  expect(goTo).toHaveBeenCalledWith(panel);
});
