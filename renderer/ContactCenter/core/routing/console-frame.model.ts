/** Marks the frames in which the application shows pages of the web console. */
export const CONSOLE_FRAME_ATTRIBUTE = 'data-console-frame';
/** Emitted on such a frame when a login there has led to the application. */
export const FRAMED_APPLICATION_EVENT = 'framedapplication';

/** Returns the frame if the page has started within the application itself. */
export function findConsoleFrame({ frameElement }: Window): Element | null {
  return frameElement?.hasAttribute(CONSOLE_FRAME_ATTRIBUTE) ? frameElement : null;
}
