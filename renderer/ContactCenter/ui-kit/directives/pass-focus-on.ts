/**
 * For the `focusout` of an element: when the focused control has gone or was disabled, the focus goes
 * to what comes next. Otherwise it is nowhere, and a screen reader falls silent.
 */
export function passFocusOn(
  { target }: FocusEvent,
  findNext: () => HTMLElement | null | undefined,
): void {
  // The event comes before the control has gone.
  setTimeout(() => {
    const isLost =
      target instanceof HTMLElement && (!target.isConnected || target.matches(':disabled'));
    if (isLost && document.activeElement === document.body) {
      findNext()?.focus({ preventScroll: true });
    }
  });
}
