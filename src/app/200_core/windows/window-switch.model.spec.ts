import { expect, it } from 'vitest';
import {
  moveWindowSwitch,
  pauseBeforeTry,
  type SwitchEvent,
  type WindowSwitch,
} from './window-switch.model';

const loginUrl = 'https://my.example/Login';
const panel: SwitchEvent = { name: 'login-needed', address: 'https://my.example/Panel' };
const logout: SwitchEvent = { name: 'login-needed', address: loginUrl };
const loggedIn: SwitchEvent = { name: 'logged-in', login: { url: 'https://my.example/App?a=1' } };
const mainFailed: SwitchEvent = { name: 'failed', page: 'main' };
const loginFailed: SwitchEvent = { name: 'failed', page: 'login' };
const mainUp: SwitchEvent = { name: 'loaded', page: 'main' };
const loginUp: SwitchEvent = { name: 'loaded', page: 'login' };

const travel = (...events: SwitchEvent[]) =>
  [{ name: 'forward' } as const, ...events].reduce<WindowSwitch>(
    (state, event) => moveWindowSwitch(state, event, loginUrl),
    { name: 'closed', page: { name: 'main' } },
  );

it.each<[string, SwitchEvent[], string]>([
  ['opens the login when the page asks for it', [panel], 'opening login 0'],
  ['waits before a login that follows one in vain', [panel, loggedIn, panel], 'waiting login 1'],
  [
    'logs out at once from a page that was up',
    [panel, loggedIn, mainUp, logout],
    'opening login 0',
  ],
  ['tries the page again when the console is down', [panel, loginFailed], 'waiting main 1'],
  ['stays with the login after a log-out', [logout, loginFailed], 'waiting login 1'],
  ['starts the page again after a crash', [mainUp, mainFailed], 'waiting main 1'],
  ['tries at once for the user', [mainFailed, { name: 'forward' }], 'opening main 1'],
  [
    'waits longer each time for a console that sends users back by a page',
    [panel, loginUp, loggedIn, panel, { name: 'retry' }, loginUp, loggedIn, panel],
    'waiting login 2',
  ],
  [
    'finishes a log-out that could not reach the console',
    [mainUp, logout, loginFailed, { name: 'closed' }, { name: 'forward' }],
    'opening login 0',
  ],
  [
    'starts with the page after a log-out that did',
    [mainUp, logout, loginUp, { name: 'closed' }, { name: 'forward' }],
    'opening main 0',
  ],
  [
    'counts on while nothing comes up',
    [mainFailed, { name: 'retry' }, mainFailed],
    'waiting main 2',
  ],
  [
    'ignores a load that the end of the login cut off',
    [panel, loggedIn, loginFailed],
    'opening main 0',
  ],
  ['ignores a login page that comes too late', [panel, loggedIn, loginUp], 'opening main 0'],
])('%s', (_, events, expected) => {
  const state = travel(...events);
  expect(state.name === 'closed' ? '' : `${state.name} ${state.page.name} ${state.failures}`).toBe(
    expected,
  );
});

it('opens the page after a crash without the web token of the last login', () => {
  const { page } = travel(panel, loggedIn, mainUp, mainFailed, { name: 'retry' });
  expect(page).toEqual({ name: 'main' });
});

it('doubles the pause from one second up to a minute', () => {
  expect([1, 2, 3, 7, 50].map(pauseBeforeTry)).toEqual([1000, 2000, 4000, 60_000, 60_000]);
});
