/**
 * A string permits all paths that begin with that string. If `equal` is true, only exactly this
 * `path` is permitted.
 */
export type PathRule = string | { path: string; equal: boolean };
/**
 * The URLs that a window may open, by scheme (without the colon) and then by host (with the port).
 */
export type WhiteList = Record<string, '*' | Record<string, '*' | PathRule[]>>;

export const normalizeUrl = (text: string): string => text.replace(/\/$/, '');

/**
 * Returns whether a URL matches the path of a rule. The path may include a fragment, such as
 * "/#/agent", because the fragment is the page's route. The query is ignored.
 */
export function isSamePath({ pathname, hash }: URL, path: string, exact: boolean): boolean {
  return [pathname, pathname + hash].some((urlPath) =>
    exact ? normalizeUrl(urlPath) === normalizeUrl(path) : urlPath.startsWith(path),
  );
}

/** Ignores inherited properties, because a scheme or host could be named "constructor". */
const ownValue = <T>(record: Record<string, T>, key: string): T | undefined =>
  Object.hasOwn(record, key) ? record[key] : undefined;

export function isAllowedUrl(address: string, whiteList: WhiteList): boolean {
  if (!URL.canParse(address)) return false;
  const url = new URL(address);
  const scheme = url.protocol.slice(0, -1);
  const hostRules = ownValue(whiteList, scheme);
  if (hostRules === undefined) return false;
  if (hostRules === '*') return true;
  const pathRules = ownValue(hostRules, url.host);
  if (pathRules === undefined) return false;
  if (pathRules === '*') return true;
  return pathRules.some((rule) => {
    const { path, equal } = typeof rule === 'string' ? { path: rule, equal: false } : rule;
    return isSamePath(url, path, equal);
  });
}

const openableSchemes = ['http:', 'https:', 'mailto:', 'tel:', 'callto:', 'brevane:'];

/**
 * Returns whether a URL may be passed to the operating system. With an unlisted scheme, a page
 * could start any program that has registered the scheme.
 */
export const isOpenable = (address: string): boolean =>
  URL.canParse(address) && openableSchemes.includes(new URL(address).protocol);
