/** The port of the control door; with it, a test stands at the desktop instead of a person. */
export const controlPort = process.env['BREVANE_DESKTOP_PORT'];

/** Without a display Chromium draws into memory; everything else works the same. */
export const hasDisplay =
  process.platform !== 'linux' || !!(process.env['DISPLAY'] ?? process.env['WAYLAND_DISPLAY']);
export const hasPerson = hasDisplay && controlPort === undefined;
