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
 * to what comes next, or to the element itself. Otherwise it is nowhere, and a screen reader falls silent.
 */
export function passFocusOn(
  { target, currentTarget }: FocusEvent,
  findNext = (): HTMLElement | null | undefined =>
    currentTarget instanceof HTMLElement ? currentTarget : null,
): void {
  // The event comes before the control has gone.
  setTimeout(() => {
    const isLost =
      target instanceof HTMLElement && (!target.isConnected || target.matches(':disabled'));
    const next = isLost && document.activeElement === document.body ? findNext() : null;
    if (next) focusGround(next);
  });
}

/**
 * Returns what brings the focus back where it is now, for a question that may take away the control that
 * has asked it. Then the focus goes to the smallest part of the page that still holds its place.
 */
export function rememberFocus(): () => void {
  const places: HTMLElement[] = [];
  for (let place = document.activeElement; place; place = place.parentElement) {
    if (place === document.body) break;
    if (place instanceof HTMLElement) places.push(place);
  }
  return () => {
    const next = places.find(({ isConnected }) => isConnected);
    if (next && document.activeElement === document.body) focusGround(next);
  };
}
