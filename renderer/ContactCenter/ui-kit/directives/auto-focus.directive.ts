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
      if (this.appAutoFocus()) setTimeout(() => element.focus(), this.appAutoFocusDelay());
    });
  }
}
