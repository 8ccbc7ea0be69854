import { platform } from './command-line.ts';

/** The port through which a test controls the application. Undefined when a person uses it. */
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
