/** Marks the frames in which the application shows pages of the web console. */
export const CONSOLE_FRAME_ATTRIBUTE = 'data-console-frame';
/**
 * Dispatched on the frame element when a login in the frame has led to this application instead of
 * the web console's page.
 */
export const FRAMED_APPLICATION_EVENT = 'framedapplication';

/** Returns the frame element if this page was opened in a frame of the application itself. */
export function findConsoleFrame({ frameElement }: Window): Element | null {
  return frameElement?.hasAttribute(CONSOLE_FRAME_ATTRIBUTE) ? frameElement : null;
}
