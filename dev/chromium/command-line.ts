/**
 * Returns the value of a command-line switch. If the switch occurs several times, the last value
 * counts, as in Chromium.
 */
export function commandLineValue(name: string): string | undefined {
  const start = `--${name}=`;
  return process.argv.findLast((argument) => argument.startsWith(start))?.slice(start.length);
}

/** The real operating system, even if a test simulates another one. */
export const platform = process.platform;

// Tests can set another platform to check what the host does there.
const shownPlatform = commandLineValue('show-platform');
if (shownPlatform) Object.defineProperty(process, 'platform', { value: shownPlatform });
