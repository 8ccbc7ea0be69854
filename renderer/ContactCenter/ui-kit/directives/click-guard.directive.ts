import { booleanAttribute, Directive, effect, ElementRef, inject, input } from '@angular/core';

const GUARD_MS = 500;

/**
 * Prevents accidental clicks on a button that has just appeared where the user was about to click.
 * When the element appears or a value in `appClickGuard` changes, the element ignores the pointer
 * for half a second, but not the keyboard. The values should identify what a click does and, in a
 * list, the position of the row.
 *
 * Don't use this with `animate.leave`, because the element would then be removed too late.
 */
@Directive({
  selector: '[appClickGuard]',
  host: { '[style.pointer-events]': "catchesClicks() ? 'none' : null" },
})
export class ClickGuardDirective {
  readonly appClickGuard = input.required<readonly unknown[]>();
  /**
   * Set this on an empty layer that covers the controls. The layer blocks all clicks for half a
   * second, so that they don't reach the elements behind the controls.
   */
  readonly catchesClicks = input(false, { transform: booleanAttribute });

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    effect(() => {
      this.appClickGuard();
      const pointerEvents = this.catchesClicks() ? 'auto' : 'none';
      // A CSS animation would end immediately for users who prefer reduced motion.
      element.animate({ pointerEvents: [pointerEvents, pointerEvents] }, GUARD_MS);
    });
  }
}
