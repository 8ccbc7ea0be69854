/*
 * Runs sequences of events through `getNextState` and compares the final state with a short text
 * made of the state, the page and the number of failures. `runEvents` starts closed and sends
 * `forward` first, so each sequence begins with the main page opening and no failures. Two further
 * tests check that the login data is dropped and how long the pauses are.
 */
import { expect, it } from 'vitest';
import {
  getNextState,
  pauseBeforeRetry,
  type SwitchEvent,
  type WindowState,
} from './window-switch.model';

const loginUrl = 'https://my.example/Login';
const panel: SwitchEvent = { name: 'login-needed', address: 'https://my.example/Panel' };
/**
 * Counts as a log-out because its address equals `loginUrl`, whereas `panel` asks for an ordinary
 * login.
 */
const logout: SwitchEvent = { name: 'login-needed', address: loginUrl };
const loggedIn: SwitchEvent = { name: 'logged-in', login: { url: 'https://my.example/App?a=1' } };
const mainFailed: SwitchEvent = { name: 'failed', page: 'main' };
const loginFailed: SwitchEvent = { name: 'failed', page: 'login' };
const mainUp: SwitchEvent = { name: 'loaded', page: 'main' };
const loginUp: SwitchEvent = { name: 'loaded', page: 'login' };

const runEvents = (...events: SwitchEvent[]) =>
  [{ name: 'forward' } as const, ...events].reduce<WindowState>(
    (state, event) => getNextState(state, event, loginUrl),
    { name: 'closed', page: { name: 'main' } },
  );

// In the case with repeated logins, the second `panel` arrives while the main page is still
// opening with login data, which gives `waiting login 1`. After `retry`, `loginUp` keeps the 1, so
// the third `panel` gives 2. Only `mainUp` would have reset the count there.
it.each<[string, SwitchEvent[], string]>([
  ['opens the login when the page asks for it', [panel], 'opening login 0'],
  [
    'waits if the page needs another login right after a login',
    [panel, loggedIn, panel],
    'waiting login 1',
  ],
  [
    'opens the login page immediately after a log-out',
    [panel, loggedIn, mainUp, logout],
    'opening login 0',
  ],
  ['tries the main page again if the login page fails', [panel, loginFailed], 'waiting main 1'],
  [
    'tries the login page again if it fails after a log-out',
    [logout, loginFailed],
    'waiting login 1',
  ],
  ['opens the main page again after a crash', [mainUp, mainFailed], 'waiting main 1'],
  [
    'retries immediately when the user opens the application',
    [mainFailed, { name: 'forward' }],
    'opening main 1',
  ],
  [
    'waits longer each time a login leads back to the login',
    [panel, loginUp, loggedIn, panel, { name: 'retry' }, loginUp, loggedIn, panel],
    'waiting login 2',
  ],
  [
    'opens the login page at the next start if the log-out has not reached the console',
    [mainUp, logout, loginFailed, { name: 'closed' }, { name: 'forward' }],
    'opening login 0',
  ],
  [
    'opens the main page at the next start if the log-out has reached the console',
    [mainUp, logout, loginUp, { name: 'closed' }, { name: 'forward' }],
    'opening main 0',
  ],
  [
    'counts the failures until a page is up',
    [mainFailed, { name: 'retry' }, mainFailed],
    'waiting main 2',
  ],
  [
    'ignores a failure of the login page after the login has succeeded',
    [panel, loggedIn, loginFailed],
    'opening main 0',
  ],
  [
    'ignores a login page that loads after the login has succeeded',
    [panel, loggedIn, loginUp],
    'opening main 0',
  ],
])('%s', (_, events, expected) => {
  // The `closed` state has no `failures`, so it is handled separately.
  const state = runEvents(...events);
  expect(state.name === 'closed' ? '' : `${state.name} ${state.page.name} ${state.failures}`).toBe(
    expected,
  );
});

it('opens the page after a crash without the web token of the last login', () => {
  // `mainUp` removes `login` from the page, so the failure and the retry carry on without it.
  const { page } = runEvents(panel, loggedIn, mainUp, mainFailed, { name: 'retry' });
  expect(page).toEqual({ name: 'main' });
});

it('doubles the pause from one second up to a minute', () => {
  // The seventh failure is the first to reach the limit: 1000 * 2 ** 6 is 64,000, which is cut to
  // 60,000.
  expect([1, 2, 3, 7, 50].map(pauseBeforeRetry)).toEqual([1000, 2000, 4000, 60_000, 60_000]);
});
