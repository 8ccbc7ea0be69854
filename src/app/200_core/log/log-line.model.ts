import { join } from 'node:path';
import { inspect } from 'node:util';

/**
 * Returns the path of the log file, such as "Fri Nov 07 2025.log" in the version's folder. `start`
 * is the time when the application was started.
 */
export const logFilePath = (logsFolder: string, version: string, start: Date): string =>
  join(logsFolder, version, `${start.toDateString()}.log`);

const twoDigits = (value: number) => String(value).padStart(2, '0');
const toText = (value: unknown) =>
  typeof value === 'string' ? value : inspect(value, { depth: 5, breakLength: Infinity });

/** Formats a log entry as "[{h}:{i}:{s} {d}.{m}.{y}] [{level}]: {text}", in local time. */
export function logLine(level: string, data: unknown[], at: Date): string {
  const clock = [at.getHours(), at.getMinutes(), at.getSeconds()].map(twoDigits).join(':');
  const date = [at.getDate(), at.getMonth() + 1, at.getFullYear()].map(twoDigits).join('.');
  return `[${clock} ${date}] [${level}]: ${data.map(toText).join(' ')}`;
}
