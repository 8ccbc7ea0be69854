import {
  afterNextRender,
  booleanAttribute,
  Directive,
  ElementRef,
  inject,
  input,
  numberAttribute,
} from '@angular/core';

/**
 * Focuses its element once, after the first rendering, unless the user has already moved on to
 * another field.
 */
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
      const previouslyFocused = document.activeElement;
      setTimeout(() => {
        // On a slow computer, the user may have clicked another field before this timer runs.
        const { activeElement } = document;
        const hasMovedOn =
          activeElement !== previouslyFocused && !!activeElement?.matches(':read-write');
        if (hasMovedOn) return;
        element.focus();
        element.scrollLeft = 0; // The browser scrolls long text to its end, where the cursor is
      }, this.appAutoFocusDelay());
    });
  }
}
