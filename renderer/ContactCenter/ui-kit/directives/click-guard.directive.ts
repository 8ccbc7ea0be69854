import { booleanAttribute, Directive, effect, ElementRef, inject, input } from '@angular/core';

const GUARD_MS = 500;

/**
 * For a control that calls, ends, takes, runs or deletes, or a row with one. When it appears, or when one
 * of the given values changes, it stands where the pointer was about to click something else, and takes
 * no click for a moment; keys work on. The values tell what a click does and, in a list, the place in
 * the whole list. Don't put it on an element with `animate.leave`, which would wait for the end.
 */
@Directive({
  selector: '[appClickGuard]',
  host: { '[style.pointer-events]': "catchesClicks() ? 'none' : null" },
})
export class ClickGuardDirective {
  readonly appClickGuard = input.required<readonly unknown[]>();
  /**
   * For an empty layer above the controls. It catches the clicks, which would otherwise reach what is
   * behind the controls.
   */
  readonly catchesClicks = input(false, { transform: booleanAttribute });

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    effect(() => {
      this.appClickGuard();
      const pointerEvents = this.catchesClicks() ? 'auto' : 'none';
      // Unlike a style sheet's, this animation also lasts for those who want no motion.
      element.animate({ pointerEvents: [pointerEvents, pointerEvents] }, GUARD_MS);
    });
  }
}
