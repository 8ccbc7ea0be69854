/** The port of the control door; with it, a test stands at the desktop instead of a person. */
export const controlPort = process.env['BREVANE_DESKTOP_PORT'];
const isUnderTest = controlPort !== undefined;

/** On Linux Chromium can also draw into memory: for tests, and where there is no display. */
export const hasDisplay =
  process.platform !== 'linux' ||
  (!isUnderTest && !!(process.env['DISPLAY'] ?? process.env['WAYLAND_DISPLAY']));
export const hasPerson = hasDisplay && !isUnderTest;
