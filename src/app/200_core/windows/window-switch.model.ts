import type { LoginData } from './main-window-routing.model';
import { normalizeUrl } from './routing-list.model';

export type SwitchPage = { name: 'main'; login?: LoginData } | { name: 'login'; address: string };

/**
 * The page that the application shows or is about to show:
 *
 *   closed ──► opening ──► up
 *               ▲   │      │
 *         retry │   ▼      │
 *              waiting ◄───┘ the page has failed
 *
 * When a login is needed or has succeeded, the state returns to `opening`, but with the other page.
 * `failures` is the number of failures since the main page was last up. In the state `closed`,
 * `page` is the page to open next time.
 */
export type WindowState =
  | { name: 'closed'; page: SwitchPage }
  | { name: 'opening' | 'up' | 'waiting'; page: SwitchPage; failures: number };

export type SwitchEvent =
  /** The application was started, or the user wants to see its window. */
  | { name: 'forward' }
  | { name: 'retry' }
  | { name: 'loaded'; page: SwitchPage['name'] }
  | { name: 'failed'; page: SwitchPage['name'] }
  | { name: 'login-needed'; address: string }
  | { name: 'logged-in'; login: LoginData }
  | { name: 'closed' };

const isLogOutPage = (page: SwitchPage, loginUrl: string): boolean =>
  page.name === 'login' && normalizeUrl(page.address) === normalizeUrl(loginUrl);

/**
 * Returns whether a log-out is in progress. It is finished when the page at `loginUrl` has loaded,
 * because loading that page ends the session in the web console.
 */
export const isLoggingOut = ({ name, page }: WindowState, loginUrl: string): boolean =>
  name !== 'up' && isLogOutPage(page, loginUrl);

/**
 * Returns the next state. Ignores events that don't fit the current state, such as an event from a
 * page that has already been replaced.
 */
export function getNextState(
  state: WindowState,
  event: SwitchEvent,
  loginUrl: string,
): WindowState {
  if (event.name === 'closed') {
    const pageToReopen: SwitchPage = isLoggingOut(state, loginUrl) ? state.page : { name: 'main' };
    return { name: 'closed', page: pageToReopen };
  }
  if (state.name === 'closed') {
    return event.name === 'forward' ? { name: 'opening', page: state.page, failures: 0 } : state;
  }
  if (state.name === 'waiting') {
    const isRetry = event.name === 'retry' || event.name === 'forward';
    return isRetry ? { ...state, name: 'opening' } : state;
  }

  switch (event.name) {
    case 'loaded':
      return showLoadedPage(state, event.page);
    case 'failed':
      return waitAfterFailure(state, event.page, loginUrl);
    case 'logged-in':
      return openMainPage(state, event.login);
    case 'login-needed':
      return openLoginPage(state, event.address);
    default:
      return state;
  }
}

type OpenWindowState = Exclude<WindowState, { name: 'closed' }>;

function showLoadedPage(state: OpenWindowState, loadedPage: SwitchPage['name']): WindowState {
  const { page, failures } = state;
  if (state.name !== 'opening' || page.name !== loadedPage) return state;
  if (page.name === 'login') return { name: 'up', page, failures };
  // Drops the login data. Otherwise, reopening the page after a crash would replace the valid
  // tokens with the old web token.
  return { name: 'up', page: { name: 'main' }, failures: 0 };
}

function waitAfterFailure(
  state: OpenWindowState,
  failedPage: SwitchPage['name'],
  loginUrl: string,
): WindowState {
  const { page, failures } = state;
  if (page.name !== failedPage) return state;
  return { name: 'waiting', page: pageAfterFailure(page, loginUrl), failures: failures + 1 };
}

function openMainPage(state: OpenWindowState, login: LoginData): WindowState {
  const { page, failures } = state;
  if (page.name !== 'login') return state;
  return { name: 'opening', page: { name: 'main', login }, failures };
}

function openLoginPage(state: OpenWindowState, address: string): WindowState {
  const { page, failures } = state;
  if (page.name !== 'main') return state;
  const loginPage: SwitchPage = { name: 'login', address };
  const wasOpenedByLogin = page.login !== undefined;
  const hasLoginFailed = state.name === 'opening' && wasOpenedByLogin;
  if (!hasLoginFailed) return { name: 'opening', page: loginPage, failures };
  // The main page has failed right after a login. Waits before the next login, because the console
  // may redirect straight back and the main page would fail again.
  return { name: 'waiting', page: loginPage, failures: failures + 1 };
}

/**
 * Returns the page to open after `page` has failed. This is usually the main page, because the
 * stored tokens may still be valid. A log-out page is opened again to complete the log-out.
 */
const pageAfterFailure = (page: SwitchPage, loginUrl: string): SwitchPage =>
  page.name === 'main' || isLogOutPage(page, loginUrl) ? page : { name: 'main' };

const longestPauseMs = 60_000;
export const pauseBeforeRetry = (failures: number): number =>
  Math.min(1000 * 2 ** (failures - 1), longestPauseMs);
