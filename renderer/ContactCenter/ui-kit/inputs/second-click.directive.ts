import { Directive, ElementRef, inject } from '@angular/core';

/**
 * For a field whose buttons take each other's places: the second click of a double click counts only for
 * the button, or the text, that got the first.
 */
@Directive()
export class SecondClickDirective {
  /** `outside` if the field has only appeared after the first click. */
  private firstClickTarget: Element | 'text' | 'outside' = 'outside';

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const options = { capture: true }; // before the buttons
    // A press would also take the focus from the field that the first click has opened.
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
