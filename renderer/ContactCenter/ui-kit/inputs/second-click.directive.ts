import { Directive, ElementRef, inject } from '@angular/core';

/**
 * Blocks the second click of a double click if it hits another button than the first click. This is for
 * fields in which a click replaces one button with another.
 */
@Directive()
export class SecondClickDirective {
  /** `outside` if the first click was not in this field, but has made it appear. */
  private firstClickTarget: Element | 'text' | 'outside' = 'outside';

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const options = { capture: true }; // Runs before the listeners of the buttons
    // `mousedown` is blocked, too. Otherwise it would take the focus from the field that the first
    // click has opened.
    for (const type of ['mousedown', 'click'] as const) {
      element.addEventListener(type, (event) => this.blockSecondClick(event), options);
    }
  }

  private blockSecondClick(event: MouseEvent): void {
    const button = event.target instanceof Element ? event.target.closest('button, a') : null;
    const target = button ?? 'text';
    if (event.detail < 2) this.firstClickTarget = target;
    else if (target !== this.firstClickTarget) {
      event.preventDefault();
      event.stopPropagation();
    }
  }
}
