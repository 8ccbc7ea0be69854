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
    return { name: 'closed', page: isLoggingOut(state, loginUrl) ? state.page : { name: 'main' } };
  }
  if (state.name === 'closed') {
    return event.name === 'forward' ? { name: 'opening', page: state.page, failures: 0 } : state;
  }
  const { page, failures } = state;
  if (state.name === 'waiting') {
    const isDue = event.name === 'retry' || event.name === 'forward';
    return isDue ? { name: 'opening', page, failures } : state;
  }

  switch (event.name) {
    case 'loaded':
      if (state.name !== 'opening' || event.page !== page.name) return state;
      // Removes the login data. After a crash, its old web token would replace valid tokens.
      return page.name === 'main'
        ? { name: 'up', page: { name: 'main' }, failures: 0 }
        : { name: 'up', page, failures };
    case 'failed':
      return event.page === page.name
        ? { name: 'waiting', page: pageAfterFailure(page, loginUrl), failures: failures + 1 }
        : state;
    case 'logged-in':
      return page.name === 'login'
        ? { name: 'opening', page: { name: 'main', login: event.login }, failures }
        : state;
    case 'login-needed': {
      if (page.name !== 'main') return state;
      const login: SwitchPage = { name: 'login', address: event.address };
      // If the console still has a session, it would redirect immediately to the page that has just
      // failed.
      return state.name === 'opening' && page.login
        ? { name: 'waiting', page: login, failures: failures + 1 }
        : { name: 'opening', page: login, failures };
    }
    default:
      return state;
  }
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
