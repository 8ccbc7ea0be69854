import { Directive, ElementRef, inject, input } from '@angular/core';

export const findControls = (list: Element): HTMLElement[] => [
  ...list.querySelectorAll<HTMLElement>('input:enabled, button:enabled'),
];

/**
 * Makes a list of checkboxes or buttons a single tab stop. The arrow keys move between the rows,
 * and Tab moves between the controls of a row. When the user returns to the list, the entry with
 * `aria-current` or the last focused control is focused.
 */
@Directive({
  selector: '[appArrowKeys]',
  host: { '(focusin)': 'restoreFocus($event)', '(keydown)': 'moveFocus($event)' },
})
export class ArrowKeysDirective {
  /** A CSS selector for the rows. Needed only if a row has several controls. */
  readonly appArrowKeys = input('');

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private lastFocusedControl: HTMLElement | null = null;

  protected restoreFocus({ target, relatedTarget: previousFocus }: FocusEvent): void {
    const cameFromOutside =
      previousFocus instanceof Element && !this.element.contains(previousFocus);
    const isKeyboardFocus = target instanceof Element && target.matches(':focus-visible');
    if (!cameFromOutside || !isKeyboardFocus) return;
    const currentEntry = this.element.querySelector<HTMLElement>('[aria-current=true]');
    const controlToFocus = currentEntry ?? this.lastFocusedControl;
    if (controlToFocus?.isConnected) controlToFocus.focus();
  }

  protected moveFocus(event: KeyboardEvent): void {
    const rows = this.findControlsByRow();
    const rowIndex = rows.findIndex((row) => row.some((control) => control === event.target));
    const focusedRow = rows[rowIndex] ?? [];
    if (event.key === 'Tab') this.leaveListAtRowEdge(event, focusedRow, rows);
    if (event.key === 'ArrowDown') focusSameColumnFromRight(event, focusedRow, rows[rowIndex + 1]);
    if (event.key === 'ArrowUp') focusSameColumnFromRight(event, focusedRow, rows[rowIndex - 1]);
  }

  /**
   * Tab moves through the controls of a row as usual. From the last control of the row, Tab leaves
   * the whole list.
   */
  private leaveListAtRowEdge(
    { target, shiftKey }: KeyboardEvent,
    focusedRow: readonly HTMLElement[],
    rows: readonly HTMLElement[][],
  ): void {
    const isTabbingBackwards = shiftKey;
    const edgeIndex = isTabbingBackwards ? 0 : -1;
    const edgeControlOfRow = focusedRow.at(edgeIndex);
    const staysInRow = edgeControlOfRow !== undefined && edgeControlOfRow !== target;
    if (staysInRow) return;
    this.lastFocusedControl = edgeControlOfRow ?? null;
    const edgeControlOfList = rows.at(edgeIndex)?.at(edgeIndex);
    letBrowserMoveFocusOutFrom(edgeControlOfList);
  }

  private findControlsByRow(): HTMLElement[][] {
    const rowSelector = this.appArrowKeys();
    if (!rowSelector) return findControls(this.element).map((control) => [control]);
    const rows = [...this.element.querySelectorAll(rowSelector)];
    return rows.map(findControls).filter((controls) => controls.length > 0);
  }
}

/**
 * Focuses the first or last control of the list. The browser then handles Tab, and moves the focus
 * out of the list.
 */
const letBrowserMoveFocusOutFrom = (edgeControl: HTMLElement | undefined): void =>
  edgeControl?.focus({ preventScroll: true });

/**
 * Focuses the control in the same column of the next row. Columns are counted from the right,
 * because some rows have additional controls on the left.
 */
function focusSameColumnFromRight(
  event: KeyboardEvent,
  focusedRow: readonly HTMLElement[],
  nextRow: readonly HTMLElement[] | undefined,
): void {
  event.preventDefault();
  const columnFromLeft = focusedRow.findIndex((control) => control === event.target);
  const columnFromRight = focusedRow.length - columnFromLeft;
  const nextControl = nextRow?.at(-columnFromRight) ?? nextRow?.at(0);
  nextControl?.focus();
}
