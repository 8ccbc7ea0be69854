/**
 * Turns Chromium's error text into an error whose name, number and URL can be read separately; the
 * table supplies the numbers.
 */
const codes: Record<string, number> = {
  ERR_FAILED: -2,
  ERR_ABORTED: -3,
  ERR_TIMED_OUT: -7,
  ERR_CONNECTION_CLOSED: -100,
  ERR_CONNECTION_RESET: -101,
  ERR_CONNECTION_REFUSED: -102,
  ERR_NAME_NOT_RESOLVED: -105,
  ERR_INTERNET_DISCONNECTED: -106,
  ERR_CERT_AUTHORITY_INVALID: -202,
};

/** The name and number of an error that Chromium gives as text ("net::ERR_ABORTED"). */
export function netError(text: string): { name: string; code: number } {
  const name = text.replace('net::', '');
  // An unlisted name is kept but gets -2, the number of ERR_FAILED. "net::ERR_TIMED_OUT" gives
  // ERR_TIMED_OUT and -7.
  return { name, code: codes[name] ?? -2 };
}

export class LoadError extends Error {
  readonly code: string;
  readonly errno: number;
  readonly url: string;

  constructor(text: string, url: string) {
    const { name, code } = netError(text);
    super(`${name} (${code}) loading '${url}'`);
    this.code = name;
    this.errno = code;
    this.url = url;
  }
}
