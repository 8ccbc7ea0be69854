const controls = 'a[href], button:enabled, input:enabled, textarea:enabled, [tabindex]';

/**
 * Moves the focus to the next pane of the window, or from the last pane to the first. A pane is an
 * element with the `data-pane` attribute. By default, the first control in the pane is focused. To
 * focus another element, set the attribute to a CSS selector.
 */
export function focusNextPane(): void {
  const { activeElement } = document;
  const isInDialogOrMenu = !!activeElement?.closest('.cdk-overlay-container');
  if (isInDialogOrMenu) return;
  const panes = [...document.querySelectorAll<HTMLElement>('[data-pane]')];
  const currentIndex = panes.findLastIndex((pane) => pane.contains(activeElement));
  const panesAfter = panes.slice(currentIndex + 1);
  const panesUpToCurrent = panes.slice(0, currentIndex + 1);
  for (const pane of [...panesAfter, ...panesUpToCurrent]) {
    const hasTakenFocus = focusPane(pane);
    if (hasTakenFocus) return;
  }
}

/** Focuses the pane's preferred element or its first control. Returns false if it has neither. */
function focusPane(pane: HTMLElement): boolean {
  const preferredSelector = pane.dataset['pane'];
  const preferredElements = preferredSelector
    ? pane.querySelectorAll<HTMLElement>(preferredSelector)
    : [];
  const tabStops = [...pane.querySelectorAll<HTMLElement>(controls)].filter(
    ({ tabIndex }) => tabIndex >= 0,
  );
  for (const element of [...preferredElements, ...tabStops]) {
    const isInNestedPane = element.closest('[data-pane]') !== pane;
    if (isInNestedPane) continue;
    element.focus();
    const hasFocus = document.activeElement === element; // Hidden elements can't be focused
    if (hasFocus) return true;
  }
  return false;
}
