import {
  afterNextRender,
  booleanAttribute,
  Directive,
  ElementRef,
  inject,
  input,
  numberAttribute,
} from '@angular/core';

/** Focuses its element once, after the first rendering. */
@Directive({ selector: '[appAutoFocus]' })
export class AutoFocusDirective {
  readonly appAutoFocus = input(true, {
    transform: (value: unknown) => booleanAttribute(value),
  });
  /** The delay in ms. */
  readonly appAutoFocusDelay = input(0, {
    transform: (value: unknown) => numberAttribute(value, 0),
  });

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterNextRender(() => {
      if (!this.appAutoFocus()) return;
      setTimeout(() => {
        element.focus();
        element.scrollLeft = 0; // The browser scrolls long text to its end, where the cursor is
      }, this.appAutoFocusDelay());
    });
  }
}
