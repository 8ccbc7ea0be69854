import { Directive, ElementRef, inject } from '@angular/core';

export const findControls = (list: Element): HTMLElement[] => [
  ...list.querySelectorAll<HTMLElement>('input:enabled, button:enabled'),
];

/** Makes a list of checkboxes or buttons a single tab stop. The arrow keys move within it. */
@Directive({ selector: '[appArrowKeys]', host: { '(keydown)': 'move($event)' } })
export class ArrowKeysDirective {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected move(event: KeyboardEvent): void {
    const controls = findControls(this.element);
    const position = controls.findIndex((control) => control === event.target);
    const targets: Record<string, HTMLElement | undefined> = {
      ArrowDown: controls[position + 1],
      ArrowUp: controls[position - 1],
    };
    if (event.key === 'Tab') {
      // The browser goes on from the edge of the list.
      controls.at(event.shiftKey ? 0 : -1)?.focus({ preventScroll: true });
    } else if (event.key in targets) {
      event.preventDefault();
      targets[event.key]?.focus();
    }
  }
}
