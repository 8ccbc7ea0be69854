import { Location } from '@angular/common';
import { HttpErrorResponse } from '@angular/common/http';
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { RouterTestingHarness } from '@angular/router/testing';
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
const addressesWhileLoading: string[] = [];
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
      { provide: ACCESS_CONTROL_CONFIG, useValue: { scope } },
      { provide: ConfigStateQuery, useValue: configStateQuery },
      { provide: LocationService, useValue: { goTo } },
      { provide: IPC_PLATFORM, useValue: platform },
    ],
  });
  const expDate = new Date(Date.now() + 60_000);
  if (situation.isLoggedIn === false) TestBed.inject(AuthService).forgetTokens();
  else localStorage.setItem('access-token', JSON.stringify({ value: 'token', expDate }));
  await RouterTestingHarness.create(url);
  return TestBed.inject(Router).url;
}

beforeEach(() => {
  vi.clearAllMocks();
  sessionStorage.clear();
  localStorage.clear();
  vi.spyOn(console, 'log').mockReturnValue();
  vi.spyOn(console, 'error').mockReturnValue();
});

it.each<[string, string, Situation, string]>([
  ['supervisors to their workplace', '/nowhere', {}, '/supervisor'],
  ['agents to theirs', '/nowhere', { scope: agent }, '/agent'],
  ['agents away from that of the supervisors', '/supervisor', { scope: agent }, '/agent'],
  ['new users to the welcome', '/agent', { onboardingState: 1 }, '/onboarding/welcome'],
  ['others to their next step', '/agent', { onboardingState: 2 }, '/onboarding/steps/emergency'],
  ['no manager to the onboarding', '/agent', { onboardingState: 1, managerInfo: {} }, '/agent'],
  ['browsers to pages of the console', '/legacy/account', {}, '/legacy/account'],
  ['nobody back to their token', '/agent?webtoken=t&tab=Recent#new', {}, '/agent?tab=Recent'],
])('sends %s', async (_, url, situation, expected) => {
  expect(await open(url, situation)).toBe(expected);
  expect(goTo).not.toHaveBeenCalled();
});

it('takes the token out of the address before the code of the page loads', async () => {
  addressesWhileLoading.length = 0;
  await open('/agent?webtoken=t&tab=Recent', {});
  expect(addressesWhileLoading).toEqual(['/agent?tab=Recent']);
});

it('tells the desktop host that the user is in, and leaves pages of the console to it', async () => {
  await open('/agent', { isDesktop: true });
  expect(init).toHaveBeenCalledWith('app');
  await TestBed.inject(Router).navigateByUrl('/legacy/account');
  expect(navigationDeclined).toHaveBeenCalledWith('/legacy/account');
  expect(TestBed.inject(Router).url).toBe('/agent');
});

it('brings the user back once to the route that a login has interrupted', async () => {
  await open('/legacy/account?tab=1', { isLoggedIn: false });
  TestBed.resetTestingModule();
  expect(await open('/agent?webtoken=t', {})).toBe('/legacy/account?tab=1');
  TestBed.resetTestingModule();
  expect(await open('/agent?webtoken=t', {})).toBe('/agent');
});

it('asks for a password at each start after a log-out, and begins the next session anew', async () => {
  await open('/legacy/account', {});
  await TestBed.inject(LogoutService).logOut();
  window.dispatchEvent(new PageTransitionEvent('pagehide'));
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
  await open('/', { isLoggedIn: false });
  await vi.waitFor(() => expect(goTo).toHaveBeenCalledWith(panel));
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

it('slows down while logins lead nowhere, but not for a user who reloads', async () => {
  const start = async (url: string) => {
    TestBed.resetTestingModule();
    goTo.mockClear();
    await open(url, { error: new Error('out of order') });
  };
  sessionStorage.setItem('failed_logins', '3');
  await start('/agent?webtoken=t');
  await expect(vi.waitFor(() => expect(goTo).toHaveBeenCalled())).rejects.toThrow();
  await start('/agent');
  expect(goTo).toHaveBeenCalledWith(panel);
});
