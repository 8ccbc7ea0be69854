import { Directive, ElementRef, inject, input } from '@angular/core';

export const findControls = (list: Element): HTMLElement[] => [
  ...list.querySelectorAll<HTMLElement>('input:enabled, button:enabled'),
];

/**
 * Makes a list of checkboxes or buttons a single tab stop. The arrow keys move within it. Where a row
 * has several controls, Tab first goes through these. Whoever comes back goes on at the open entry, or
 * where they left.
 */
@Directive({
  selector: '[appArrowKeys]',
  host: { '(focusin)': 'enter($event)', '(keydown)': 'move($event)' },
})
export class ArrowKeysDirective {
  /** Selects the rows that have several controls. */
  readonly appArrowKeys = input('');

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private placeLeft: HTMLElement | null = null;

  protected enter({ target, relatedTarget }: FocusEvent): void {
    const isEntered = relatedTarget instanceof Element && !this.element.contains(relatedTarget);
    const isByKey = target instanceof Element && target.matches(':focus-visible');
    if (!isEntered || !isByKey) return;
    const open = this.element.querySelector<HTMLElement>('[aria-current=true]');
    const place = open ?? this.placeLeft;
    if (place?.isConnected) place.focus();
  }

  protected move(event: KeyboardEvent): void {
    const rows = this.listRows();
    const position = rows.findIndex((row) => row.some((control) => control === event.target));
    const row = rows[position] ?? [];
    const placeFromEnd = row.findIndex((control) => control === event.target) - row.length;
    const targets: Record<string, HTMLElement[] | undefined> = {
      ArrowDown: rows[position + 1],
      ArrowUp: rows[position - 1],
    };
    if (event.key === 'Tab') {
      const edge = event.shiftKey ? 0 : -1;
      if (row.length && row.at(edge) !== event.target) return;
      this.placeLeft = row.at(edge) ?? null;
      // The browser goes on from the edge of the list.
      rows.at(edge)?.at(edge)?.focus({ preventScroll: true });
    } else if (event.key in targets) {
      event.preventDefault();
      const next = targets[event.key];
      (next?.at(placeFromEnd) ?? next?.[0])?.focus();
    }
  }

  private listRows(): HTMLElement[][] {
    const selector = this.appArrowKeys();
    if (!selector) return findControls(this.element).map((control) => [control]);
    return [...this.element.querySelectorAll(selector)]
      .map(findControls)
      .filter((row) => row.length > 0);
  }
}
