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
 * to what comes next, or else to what the control was in. Otherwise it is nowhere, and a screen reader
 * falls silent. `findNext` gets the element itself.
 */
export function passFocusOn(
  event: FocusEvent,
  findNext?: (element: HTMLElement) => HTMLElement | null | undefined,
): void {
  const { target, currentTarget } = event;
  const places = event.composedPath();
  // The event comes before the control has gone.
  setTimeout(() => {
    const isLost =
      target instanceof HTMLElement && (!target.isConnected || target.matches(':disabled'));
    if (!isLost || document.activeElement !== document.body) return;
    const next = currentTarget instanceof HTMLElement && findNext?.(currentTarget);
    if (next && next.isConnected) focusGround(next);
    else focusRemaining(places);
  });
}

/**
 * Returns what brings the focus back where it is now, for a question that may take away the control that
 * has asked it. Then the focus goes to what that was in.
 */
export function rememberFocus(): () => void {
  const places: Element[] = [];
  for (let place = document.activeElement; place; place = place.parentElement) places.push(place);
  return () => {
    if (document.activeElement === document.body) focusRemaining(places);
  };
}

function focusRemaining(places: readonly EventTarget[]): void {
  const next = places.find(
    (place): place is HTMLElement =>
      place instanceof HTMLElement && place.isConnected && !place.matches(':disabled'),
  );
  if (!next || next === document.body) return;
  next.style.outlineOffset = '-2px'; // or what scrolls would cut the outline off
  next.addEventListener('blur', () => (next.style.outlineOffset = ''), { once: true });
  focusGround(next);
}
