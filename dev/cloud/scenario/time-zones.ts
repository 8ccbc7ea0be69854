/** Takes every IANA name, also the older ones that `Intl.supportedValuesOf` leaves out. */
export function isTimeZone(name: string): boolean {
  try {
    new Intl.DateTimeFormat('en', { timeZone: name });
    return /^[A-Z]/i.test(name);
  } catch {
    return false; // the one error that it throws here
  }
}

/** Minutes from the zone's clock to UTC at this moment, as `Date.getTimezoneOffset` counts them. */
export function offsetOf(timeZone: string): number {
  const now = new Date();
  const clock = (zone: string) => Date.parse(`${now.toLocaleString('en', { timeZone: zone })} UTC`);
  return (clock('UTC') - clock(timeZone)) / 60_000;
}
