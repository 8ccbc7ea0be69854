/** Focuses any element, even if it isn't a control. Tab then continues from there. */
export function focusElement(element: HTMLElement): void {
  const isFocusable = element.tabIndex >= 0 || element.hasAttribute('tabindex');
  if (!isFocusable) {
    element.tabIndex = -1; // Removed on blur, so that a click doesn't focus the element later
    element.addEventListener('blur', () => element.removeAttribute('tabindex'), { once: true });
  }
  element.focus({ preventScroll: true });
}

const isUsable = (element: HTMLElement): boolean =>
  element.isConnected && !element.matches(':disabled');

let latestFocusOut: FocusEvent | null = null;

/**
 * Call this on `focusout`. If the focused control was removed or disabled, this function focuses
 * the element that `findNext` returns, or the control's closest remaining parent. `findNext`
 * receives the element with the event listener.
 */
export function passFocusOn(
  event: FocusEvent,
  findNext?: (listeningElement: HTMLElement) => HTMLElement | null | undefined,
): void {
  const { target: blurredControl, currentTarget: listeningElement } = event;
  const controlAndParents = event.composedPath();
  latestFocusOut = event;
  // The browser fires `focusout` before it removes the control.
  setTimeout(() => {
    // On a slow computer, the user may already have gone to another control that has disappeared
    // too. The `focusout` of that control then decides where the focus goes.
    if (event !== latestFocusOut) return;
    const isControlGone = blurredControl instanceof HTMLElement && !isUsable(blurredControl);
    const isNothingFocused = document.activeElement === document.body;
    const isFocusLost = isControlGone && isNothingFocused;
    if (!isFocusLost) return;
    const nextElement =
      listeningElement instanceof HTMLElement ? findNext?.(listeningElement) : null;
    if (nextElement?.isConnected) focusElement(nextElement);
    else focusFirstUsable(controlAndParents);
  });
}

/**
 * Call this before opening a dialog. After the dialog has closed, call the returned function to
 * restore the focus. If the focused control is gone, its closest remaining parent is focused.
 */
export function rememberFocus(): () => void {
  const controlAndParents: Element[] = [];
  for (let element = document.activeElement; element; element = element.parentElement) {
    controlAndParents.push(element);
  }
  return () => {
    const isNothingFocused = document.activeElement === document.body;
    if (isNothingFocused) focusFirstUsable(controlAndParents);
  };
}

function focusFirstUsable(controlAndParents: readonly EventTarget[]): void {
  const usableElement = controlAndParents
    .filter((element) => element instanceof HTMLElement)
    .find(isUsable);
  if (!usableElement || usableElement === document.body) return;
  const isControl = usableElement.tabIndex >= 0;
  focusElement(usableElement);
  const isFocusVisible = usableElement.matches(':focus-visible');
  if (!isControl && isFocusVisible) outlineSurroundings(usableElement, controlAndParents);
}

/**
 * Outlines the row or panel around the focused element. An outline directly around text would cross
 * its letters or make it look like an input field.
 */
function outlineSurroundings(
  focusedElement: HTMLElement,
  controlAndParents: readonly EventTarget[],
): void {
  const focusedAndParents = controlAndParents.slice(controlAndParents.indexOf(focusedElement));
  const rowOrPanel = focusedAndParents.find(isRowOrPanel);
  focusedElement.classList.add('focus-ground');
  rowOrPanel?.classList.add('focus-surroundings');
  const removeOutline = () => {
    focusedElement.classList.remove('focus-ground');
    rowOrPanel?.classList.remove('focus-surroundings');
  };
  focusedElement.addEventListener('blur', removeOutline, { once: true });
}

/** Computed styles contain "rgb(…)" for opaque colours, and "rgba(…)" for transparent ones. */
const isOpaque = (computedColor: string): boolean => computedColor.startsWith('rgb(');

/**
 * Whether the element is the whole page, or contains it. Unlike a panel, a page fills `<main>`,
 * except for a rounding error of up to 1 px. In a small window, a page is wider than `<main>`.
 */
function isPageOrParent(element: HTMLElement): boolean {
  const main = document.querySelector('main');
  if (!main) return false;
  return element.contains(main) || element.offsetWidth >= main.scrollWidth - 1;
}

/** Recognises a panel by its solid background without a border. Fields have a border. */
function isRowOrPanel(element: EventTarget): element is HTMLElement {
  if (!(element instanceof HTMLElement)) return false;
  const isRow = element.matches('tr, [role=row]');
  if (isRow) return true;
  if (isPageOrParent(element)) return false;
  const { backgroundColor, borderTopWidth } = getComputedStyle(element);
  const hasSolidBackground = isOpaque(backgroundColor);
  const looksLikeField = borderTopWidth !== '0px';
  return hasSolidBackground && !looksLikeField;
}
