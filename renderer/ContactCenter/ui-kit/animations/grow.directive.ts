import { afterRenderEffect, Directive, ElementRef, inject, input } from '@angular/core';

/** Lets a text that replaces another one grow from the height that the element had before. */
@Directive({ selector: '[appGrow]' })
export class GrowDirective {
  readonly appGrow = input.required<unknown>();
  /** In px. */
  readonly startHeight = input(0);

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private previous: { value: unknown } | null = null;

  constructor() {
    afterRenderEffect(() => {
      const value = this.appGrow();
      // An element that comes with its text stands there at once.
      if (this.previous && this.previous.value !== value) this.grow();
      this.previous = { value };
    });
  }

  private grow(): void {
    if (matchMedia('(prefers-reduced-motion: reduce)').matches) return;
    const height = `${this.element.offsetHeight}px`;
    this.element.animate(
      [
        { height: `${this.startHeight()}px`, opacity: 0 },
        { height, opacity: 1 },
      ],
      { duration: 500, easing: 'ease' },
    );
  }
}
