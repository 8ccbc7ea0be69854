import { Directive, ElementRef, inject } from '@angular/core';

/**
 * For a field whose buttons take each other's places: the second click of a double click counts only for
 * the button, or the text, that got the first.
 */
@Directive()
export class SecondClickDirective {
  /** Undefined if the field has only come with the first click. */
  private first?: Element | null;

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const options = { capture: true }; // before the buttons
    // A press would also take the focus from the field that the first click has opened.
    for (const type of ['mousedown', 'click'] as const) {
      element.addEventListener(type, (event) => this.check(event), options);
    }
  }

  private check(event: MouseEvent): void {
    const button = event.target instanceof Element ? event.target.closest('button, a') : null;
    if (event.detail < 2) this.first = button;
    else if (button !== this.first) {
      event.preventDefault();
      event.stopPropagation();
    }
  }
}
