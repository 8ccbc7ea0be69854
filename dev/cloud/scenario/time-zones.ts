/** Accepts all IANA names, including old ones that `Intl.supportedValuesOf` doesn't list. */
export function isTimeZone(name: string): boolean {
  try {
    new Intl.DateTimeFormat('en', { timeZone: name });
    const isOffset = !/^[A-Z]/i.test(name); // Such as "+05:30", which the constructor also accepts.
    return !isOffset;
  } catch {
    return false; // The constructor throws only for unknown time zones.
  }
}

/** Returns the time zone's current offset in minutes, with the sign of `Date.getTimezoneOffset`. */
export function offsetOf(timeZone: string): number {
  const now = new Date();
  const clock = (zone: string) => Date.parse(`${now.toLocaleString('en', { timeZone: zone })} UTC`);
  return (clock('UTC') - clock(timeZone)) / 60_000;
}
