import { type CloudRequest } from '../http/router.ts';

const THIRTY_DAYS_IN_SEC = 30 * 24 * 3600;

export function cookieOf({ headers }: CloudRequest, name: string): string {
  const pairs = (headers.cookie ?? '').split(';').map((pair) => pair.trim().split('='));
  return pairs.find(([key]) => key === `brevane_${name}`)?.[1] ?? '';
}

const write = (name: string, value: string, lifetimeInSec: number): string =>
  `brevane_${name}=${value}; Path=/Panel; Max-Age=${lifetimeInSec}; HttpOnly; SameSite=Lax`;

export const setCookie = (name: string, value: string): string =>
  write(name, value, THIRTY_DAYS_IN_SEC);

export const dropCookie = (name: string): string => write(name, '', 0);

/** Sets a cookie for the application's page, which deletes it after reading. */
export const setPageCookie = (name: string, value: string): string => `${name}=${value}; Path=/`;
