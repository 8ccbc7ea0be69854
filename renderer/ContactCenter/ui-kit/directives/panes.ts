const controls = 'a[href], button:enabled, input:enabled, textarea:enabled, [tabindex]';

/**
 * Moves the focus to the next part of the window, round and round. Such a part has the attribute
 * `data-pane`, which may select where it begins. Otherwise that is its first control.
 */
export function focusNextPane(): void {
  const { activeElement } = document;
  if (activeElement?.closest('.cdk-overlay-container')) return; // a dialog or menu keeps it
  const panes = [...document.querySelectorAll<HTMLElement>('[data-pane]')];
  const current = panes.findLastIndex((pane) => pane.contains(activeElement));
  [...panes.slice(current + 1), ...panes.slice(0, current + 1)].some((pane) => {
    const beginning = pane.dataset['pane'];
    const targets = [
      ...(beginning ? pane.querySelectorAll<HTMLElement>(beginning) : []),
      ...[...pane.querySelectorAll<HTMLElement>(controls)].filter(({ tabIndex }) => tabIndex >= 0),
    ];
    return targets.some((target) => {
      if (target.closest('[data-pane]') !== pane) return false; // one within it has a turn of its own
      target.focus();
      return document.activeElement === target; // what is hidden can't have it
    });
  });
}
