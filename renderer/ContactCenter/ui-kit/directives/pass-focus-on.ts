/** Focuses any element, even if it isn't a control. Tab then continues from there. */
export function focusElement(element: HTMLElement): void {
  if (element.tabIndex < 0 && !element.hasAttribute('tabindex')) {
    element.tabIndex = -1; // Removed on blur, because otherwise a click would focus the element
    element.addEventListener('blur', () => element.removeAttribute('tabindex'), { once: true });
  }
  element.focus({ preventScroll: true });
}

/**
 * Call this on `focusout`, so that the focus isn't lost when the focused control is removed or disabled.
 * It moves to the element that `findNext` returns, or else to the control's closest remaining parent.
 * `findNext` receives the element with the event listener.
 */
export function passFocusOn(
  event: FocusEvent,
  findNext?: (element: HTMLElement) => HTMLElement | null | undefined,
): void {
  const { target, currentTarget } = event;
  const candidates = event.composedPath();
  // The browser sends the event before it removes the control.
  setTimeout(() => {
    const isLost =
      target instanceof HTMLElement && (!target.isConnected || target.matches(':disabled'));
    if (!isLost || document.activeElement !== document.body) return;
    const next = currentTarget instanceof HTMLElement && findNext?.(currentTarget);
    if (next && next.isConnected) focusElement(next);
    else focusRemaining(candidates);
  });
}

/**
 * Call this before opening a dialog, and call the returned function after the dialog has closed. If
 * nothing has the focus then, the function focuses the control that had the focus before or, if
 * that control is gone, its closest remaining parent.
 */
export function rememberFocus(): () => void {
  const candidates: Element[] = [];
  for (let candidate = document.activeElement; candidate; candidate = candidate.parentElement)
    candidates.push(candidate);
  return () => {
    if (document.activeElement === document.body) focusRemaining(candidates);
  };
}

function focusRemaining(candidates: readonly EventTarget[]): void {
  const next = candidates.find(
    (candidate): candidate is HTMLElement =>
      candidate instanceof HTMLElement && candidate.isConnected && !candidate.matches(':disabled'),
  );
  if (!next || next === document.body) return;
  const isControl = next.tabIndex >= 0;
  focusElement(next);
  if (!isControl && next.matches(':focus-visible')) outlineSurroundings(next, candidates);
}

/**
 * Outlines the row or panel around the focused element. An outline directly around text would cross
 * its letters or make it look like an input field.
 */
function outlineSurroundings(focused: HTMLElement, candidates: readonly EventTarget[]): void {
  const surroundings = candidates.slice(candidates.indexOf(focused)).find(isRowOrPanel);
  focused.classList.add('focus-ground');
  surroundings?.classList.add('focus-surroundings');
  const remove = () => {
    focused.classList.remove('focus-ground');
    surroundings?.classList.remove('focus-surroundings');
  };
  focused.addEventListener('blur', remove, { once: true });
}

/** Recognizes a panel by its solid background and the missing border. Fields have a border. */
function isRowOrPanel(candidate: EventTarget): candidate is HTMLElement {
  if (!(candidate instanceof HTMLElement)) return false;
  if (candidate.matches('tr, [role=row]')) return true;
  const { backgroundColor, borderTopWidth } = getComputedStyle(candidate);
  return backgroundColor.startsWith('rgb(') && borderTopWidth === '0px';
}
