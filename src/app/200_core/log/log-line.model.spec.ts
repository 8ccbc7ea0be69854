import { expect, it } from 'vitest';
import { logFilePath, logLine } from './log-line.model';

const friday = new Date(2025, 10, 7, 9, 5, 3);

it('names the log file after the day of the start, and its folder after the version', () => {
  expect(logFilePath('/logs', '6.154.0-c116a3c1', friday)).toBe(
    '/logs/6.154.0-c116a3c1/Fri Nov 07 2025.log',
  );
});

it('formats a line with the time, the level and the arguments', () => {
  const data = ['[AuthGuard.WebToken]:', '50% of %s', { a: [1] }, undefined];
  expect(logLine('info', data, friday)).toBe(
    '[09:05:03 07.11.2025] [info]: [AuthGuard.WebToken]: 50% of %s { a: [ 1 ] } undefined',
  );
});
