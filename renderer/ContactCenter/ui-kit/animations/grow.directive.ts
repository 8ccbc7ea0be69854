import { afterRenderEffect, Directive, ElementRef, inject, input } from '@angular/core';

/** Animates the height of an element when its text changes. */
@Directive({ selector: '[appGrow]' })
export class GrowDirective {
  readonly appGrow = input.required<unknown>();
  /** The height in px that the animation starts from. */
  readonly startHeight = input(0);

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private previous: { value: unknown } | null = null;

  constructor() {
    afterRenderEffect(() => {
      const value = this.appGrow();
      // The initial text appears without an animation.
      if (this.previous && this.previous.value !== value) this.animateHeight();
      this.previous = { value };
    });
  }

  private animateHeight(): void {
    if (matchMedia('(prefers-reduced-motion: reduce)').matches) return;
    this.element.animate(
      [
        { height: `${this.startHeight()}px`, opacity: 0 },
        { height: `${this.element.offsetHeight}px`, opacity: 1 },
      ],
      { duration: 500, easing: 'ease' },
    );
  }
}
