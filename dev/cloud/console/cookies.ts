/*
 * Reads the console's cookies from a request and builds the header text that sets or deletes them.
 * The builders only return text, so the caller must send it with a response.
 */
import { type CloudRequest } from '../http/router.ts';

const THIRTY_DAYS_IN_SEC = 30 * 24 * 3600;

export function cookieOf({ headers }: CloudRequest, name: string): string {
  const pairs = (headers.cookie ?? '').split(';').map((pair) => pair.trim().split('='));
  return pairs.find(([key]) => key === `brevane_${name}`)?.[1] ?? '';
}

const formatCookie = (name: string, value: string, lifetimeInSec: number): string =>
  `brevane_${name}=${value}; Path=/Panel; Max-Age=${lifetimeInSec}; HttpOnly; SameSite=Lax`;

export const setCookie = (name: string, value: string): string =>
  formatCookie(name, value, THIRTY_DAYS_IN_SEC);

/**
 * An empty value with Max-Age=0 makes the browser delete the cookie at once. Name and path must
 * match those of setCookie, which the shared formatter ensures.
 */
export const dropCookie = (name: string): string => formatCookie(name, '', 0);

/** Sets a cookie for the application's page, which reads the cookie once and then deletes it. */
export const setPageCookie = (name: string, value: string): string => `${name}=${value}; Path=/`;
