import { platform } from './command-line.ts';

/** The port through which a test controls the application. Undefined outside tests. */
export const controlPort = process.env['BREVANE_DESKTOP_PORT'];
export const isUnderTest = controlPort !== undefined;

/**
 * Whether windows appear on a screen. On Linux, false in tests and on computers without a display.
 */
export const hasDisplay =
  platform !== 'linux' ||
  (!isUnderTest && !!(process.env['DISPLAY'] ?? process.env['WAYLAND_DISPLAY']));
export const isUsedByPerson = hasDisplay && !isUnderTest;
