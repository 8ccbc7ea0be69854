/** A text allows every path that begins with it. */
export type PathRule = string | { path: string; equal: boolean };
/** What a window may show: by scheme without its colon, then by host with its port. */
export type WhiteList = Record<string, '*' | Record<string, '*' | PathRule[]>>;

export const normalizeUrl = (text: string): string => text.replace(/\/$/, '');

/** A route of the page lies in the fragment, so a rule may name the path with it. The query never counts. */
export function isSamePath({ pathname, hash }: URL, path: string, exact: boolean): boolean {
  return [pathname, pathname + hash].some((own) =>
    exact ? normalizeUrl(own) === normalizeUrl(path) : own.startsWith(path),
  );
}

/** An address may name a scheme or host like "constructor", which every object has. */
const ownValue = <T>(record: Record<string, T>, key: string): T | undefined =>
  Object.hasOwn(record, key) ? record[key] : undefined;

export function isAllowedUrl(address: string, whiteList: WhiteList): boolean {
  if (!URL.canParse(address)) return false;
  const url = new URL(address);
  const hosts = ownValue(whiteList, url.protocol.slice(0, -1));
  const rules = typeof hosts === 'object' ? ownValue(hosts, url.host) : hosts;
  if (rules === undefined || rules === '*') return rules === '*';
  return rules.some((rule) =>
    typeof rule === 'string'
      ? isSamePath(url, rule, false)
      : isSamePath(url, rule.path, rule.equal),
  );
}

const openableSchemes = ['http:', 'https:', 'mailto:', 'tel:', 'callto:', 'brevane:'];

/** What the operating system may be handed: other schemes can start programs. */
export const isOpenable = (address: string): boolean =>
  URL.canParse(address) && openableSchemes.includes(new URL(address).protocol);
