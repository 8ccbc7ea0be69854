import { Directive, effect, ElementRef, inject, input } from '@angular/core';

const GUARD_MS = 500;

/**
 * For a control that calls, ends, takes, runs or deletes, or a row with one. When it appears, or when one
 * of the given values changes, it stands where the pointer was about to click something else, and takes
 * no click for a moment; keys work on. The values tell what a click does and, in a list, the place in
 * the whole list. Don't put it on an element with `animate.leave`, which would wait for the end.
 */
@Directive({ selector: '[appClickGuard]' })
export class ClickGuardDirective {
  readonly appClickGuard = input.required<readonly unknown[]>();

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    effect(() => {
      this.appClickGuard();
      // Unlike a style sheet's, this animation also lasts for those who want no motion.
      element.animate({ pointerEvents: ['none', 'none'] }, GUARD_MS);
    });
  }
}
