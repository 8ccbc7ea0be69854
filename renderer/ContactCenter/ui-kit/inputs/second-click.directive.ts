import { Directive, ElementRef, inject } from '@angular/core';

/**
 * Blocks the second click of a double click if it hits a different button than the first click.
 * This is needed in fields where a click replaces one button with another.
 */
@Directive()
export class SecondClickDirective {
  /**
   * What the first click hit. `outside` means that the first click was outside this field, for
   * example on a button that made the field appear.
   */
  private firstClickTarget: Element | 'text' | 'outside' = 'outside';

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const options = { capture: true }; // Runs before the buttons' own listeners
    // Blocks `mousedown` too. Otherwise the second click would take the focus away from the field
    // that the first click has opened.
    for (const type of ['mousedown', 'click'] as const) {
      element.addEventListener(type, (event) => this.blockSecondClick(event), options);
    }
  }

  private blockSecondClick(event: MouseEvent): void {
    const button = event.target instanceof Element ? event.target.closest('button, a') : null;
    const clickTarget = button ?? 'text';
    const isFirstClick = event.detail < 2;
    if (isFirstClick) {
      this.firstClickTarget = clickTarget;
    } else if (clickTarget !== this.firstClickTarget) {
      event.preventDefault();
      event.stopPropagation();
    }
  }
}
