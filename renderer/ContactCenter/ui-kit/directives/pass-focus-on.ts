/** Brings the focus also on what is no control, and from where Tab goes on. */
export function focusGround(element: HTMLElement): void {
  if (element.tabIndex < 0 && !element.hasAttribute('tabindex')) {
    element.tabIndex = -1; // not for good, or a click on it would focus it
    element.addEventListener('blur', () => element.removeAttribute('tabindex'), { once: true });
  }
  element.focus({ preventScroll: true });
}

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
    const next = isLost && document.activeElement === document.body ? findNext() : null;
    if (next) focusGround(next);
  });
}
