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
  const isControl = next.tabIndex >= 0;
  focusGround(next);
  if (!isControl && next.matches(':focus-visible')) outlineSurroundings(next, places);
}

/**
 * Around a text or a field, an outline would cross the letters, or look as if one could type there. So
 * the row or panel around the focused element gets it.
 */
function outlineSurroundings(focused: HTMLElement, places: readonly EventTarget[]): void {
  const surroundings = places.slice(places.indexOf(focused)).find(isRowOrPanel);
  focused.classList.add('focus-ground');
  surroundings?.classList.add('focus-surroundings');
  const remove = () => {
    focused.classList.remove('focus-ground');
    surroundings?.classList.remove('focus-surroundings');
  };
  focused.addEventListener('blur', remove, { once: true });
}

/** A panel covers what is behind it, and has no border, unlike a field. */
function isRowOrPanel(place: EventTarget): place is HTMLElement {
  if (!(place instanceof HTMLElement)) return false;
  if (place.matches('tr, [role=row]')) return true;
  const { backgroundColor, borderTopWidth } = getComputedStyle(place);
  return backgroundColor.startsWith('rgb(') && borderTopWidth === '0px';
}
