/**
 * Returns the value of a switch of this process's command line. As in Chromium, the last one
 * counts.
 */
export function commandLineValue(name: string): string | undefined {
  const start = `--${name}=`;
  return process.argv.findLast((argument) => argument.startsWith(start))?.slice(start.length);
}

/** The operating system that this module runs on. */
export const platform = process.platform;

// Tests can set another platform to check what the host does there.
const shownPlatform = commandLineValue('show-platform');
if (shownPlatform) Object.defineProperty(process, 'platform', { value: shownPlatform });
