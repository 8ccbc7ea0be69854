const controls = 'a[href], button:enabled, input:enabled, textarea:enabled, [tabindex]';

/**
 * Moves the focus to the next pane of the window, and from the last pane to the first. A pane is an element
 * with the attribute `data-pane`. The attribute can contain a CSS selector for the element to focus.
 * Otherwise the first control of the pane gets the focus.
 */
export function focusNextPane(): void {
  const { activeElement } = document;
  if (activeElement?.closest('.cdk-overlay-container')) return; // Dialogs and menus keep the focus
  const panes = [...document.querySelectorAll<HTMLElement>('[data-pane]')];
  const currentIndex = panes.findLastIndex((pane) => pane.contains(activeElement));
  [...panes.slice(currentIndex + 1), ...panes.slice(0, currentIndex + 1)].some((pane) => {
    const selector = pane.dataset['pane'];
    const targets = [
      ...(selector ? pane.querySelectorAll<HTMLElement>(selector) : []),
      ...[...pane.querySelectorAll<HTMLElement>(controls)].filter(({ tabIndex }) => tabIndex >= 0),
    ];
    return targets.some((target) => {
      // The control belongs to a pane inside this pane.
      if (target.closest('[data-pane]') !== pane) return false;
      target.focus();
      return document.activeElement === target; // Hidden elements can't have the focus
    });
  });
}
