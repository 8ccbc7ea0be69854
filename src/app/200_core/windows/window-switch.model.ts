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
 * `failures` is the number of failures since the main page was last up. In the state `closed`, `page` is
 * the page to open next time.
 */
export type WindowSwitch =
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

/**
 * Returns whether a log-out is unfinished. The console only ends its session when `loginUrl` is
 * requested.
 */
export const isLoggingOut = ({ name, page }: WindowSwitch, loginUrl: string): boolean =>
  name !== 'up' && page.name === 'login' && normalizeUrl(page.address) === normalizeUrl(loginUrl);

/**
 * Returns the next state. Events that don't belong to the current state, such as those of an
 * earlier page, don't change it.
 */
export function moveWindowSwitch(
  state: WindowSwitch,
  event: SwitchEvent,
  loginUrl: string,
): WindowSwitch {
  if (event.name === 'closed') {
    const nextPage: SwitchPage = isLoggingOut(state, loginUrl) ? state.page : { name: 'main' };
    return { name: 'closed', page: nextPage };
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

type OpenSwitch = Exclude<WindowSwitch, { name: 'closed' }>;

function showLoadedPage(state: OpenSwitch, loadedPage: SwitchPage['name']): WindowSwitch {
  const { page, failures } = state;
  if (state.name !== 'opening' || page.name !== loadedPage) return state;
  if (page.name === 'login') return { name: 'up', page, failures };
  // Removes the login data. After a crash, its old web token would replace valid tokens.
  return { name: 'up', page: { name: 'main' }, failures: 0 };
}

function waitAfterFailure(
  state: OpenSwitch,
  failedPage: SwitchPage['name'],
  loginUrl: string,
): WindowSwitch {
  const { page, failures } = state;
  if (page.name !== failedPage) return state;
  return { name: 'waiting', page: pageAfterFailure(page, loginUrl), failures: failures + 1 };
}

function openMainPage(state: OpenSwitch, login: LoginData): WindowSwitch {
  const { page, failures } = state;
  if (page.name !== 'login') return state;
  return { name: 'opening', page: { name: 'main', login }, failures };
}

function openLoginPage(state: OpenSwitch, address: string): WindowSwitch {
  const { page, failures } = state;
  if (page.name !== 'main') return state;
  const loginPage: SwitchPage = { name: 'login', address };
  const hasNewLoginFailed = state.name === 'opening' && page.login !== undefined;
  // If the console still has a session, it would redirect immediately to the page that has just
  // failed.
  if (hasNewLoginFailed) return { name: 'waiting', page: loginPage, failures: failures + 1 };
  return { name: 'opening', page: loginPage, failures };
}

/**
 * After a log-out, returns the login page again. Otherwise, returns the main page, because its tokens may
 * still be valid.
 */
const pageAfterFailure = (page: SwitchPage, loginUrl: string): SwitchPage =>
  page.name === 'main' || normalizeUrl(page.address) === normalizeUrl(loginUrl)
    ? page
    : { name: 'main' };

const longestPauseMs = 60_000;
export const pauseBeforeRetry = (failures: number): number =>
  Math.min(1000 * 2 ** (failures - 1), longestPauseMs);
