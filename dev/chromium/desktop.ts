import { platform } from './command-line.ts';

/** The port of the control door. If it is set, a test uses the application instead of a person. */
export const controlPort = process.env['BREVANE_DESKTOP_PORT'];
const isUnderTest = controlPort !== undefined;

/**
 * Whether windows are visible. On Linux, Chromium can also render without a display, for example in
 * tests.
 */
export const hasDisplay =
  platform !== 'linux' ||
  (!isUnderTest && !!(process.env['DISPLAY'] ?? process.env['WAYLAND_DISPLAY']));
export const hasPerson = hasDisplay && !isUnderTest;
