import { Directive, ElementRef, inject, input } from '@angular/core';

export const findControls = (list: Element): HTMLElement[] => [
  ...list.querySelectorAll<HTMLElement>('input:enabled, button:enabled'),
];

/**
 * Makes a list of checkboxes or buttons a single tab stop, in which the arrow keys move the focus.
 * If a row has several controls, Tab moves through them before it leaves the list. When the user
 * returns to the list, the entry with `aria-current` gets the focus or, if there is none, the
 * control that was focused last.
 */
@Directive({
  selector: '[appArrowKeys]',
  host: { '(focusin)': 'restoreFocus($event)', '(keydown)': 'moveFocus($event)' },
})
export class ArrowKeysDirective {
  /** A CSS selector for the rows. Needed only if a row has several controls. */
  readonly appArrowKeys = input('');

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private lastFocused: HTMLElement | null = null;

  protected restoreFocus({ target, relatedTarget }: FocusEvent): void {
    const isEntered = relatedTarget instanceof Element && !this.element.contains(relatedTarget);
    const isByKey = target instanceof Element && target.matches(':focus-visible');
    if (!isEntered || !isByKey) return;
    const openEntry = this.element.querySelector<HTMLElement>('[aria-current=true]');
    const control = openEntry ?? this.lastFocused;
    if (control?.isConnected) control.focus();
  }

  protected moveFocus(event: KeyboardEvent): void {
    const rows = this.listRows();
    const rowIndex = rows.findIndex((row) => row.some((control) => control === event.target));
    const row = rows[rowIndex] ?? [];
    if (event.key === 'Tab') this.leaveList(event, rows, row);
    if (event.key !== 'ArrowDown' && event.key !== 'ArrowUp') return;
    event.preventDefault();
    const nextRow = rows[rowIndex + (event.key === 'ArrowDown' ? 1 : -1)];
    const columnFromEnd = row.findIndex((control) => control === event.target) - row.length;
    (nextRow?.at(columnFromEnd) ?? nextRow?.[0])?.focus();
  }

  /**
   * Within a row, Tab moves to the next control as usual. From the last control of the row, Tab
   * leaves the whole list instead of moving to the next row.
   */
  private leaveList(
    { target, shiftKey }: KeyboardEvent,
    rows: readonly HTMLElement[][],
    row: readonly HTMLElement[],
  ): void {
    const edge = shiftKey ? 0 : -1;
    if (row.length && row.at(edge) !== target) return;
    this.lastFocused = row.at(edge) ?? null;
    // Focuses the first or last control of the list. From there, the browser then moves the focus
    // to the next element outside the list.
    rows.at(edge)?.at(edge)?.focus({ preventScroll: true });
  }

  private listRows(): HTMLElement[][] {
    const selector = this.appArrowKeys();
    if (!selector) return findControls(this.element).map((control) => [control]);
    return [...this.element.querySelectorAll(selector)]
      .map(findControls)
      .filter((row) => row.length > 0);
  }
}
