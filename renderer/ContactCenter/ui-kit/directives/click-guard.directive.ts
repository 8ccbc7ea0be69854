import { booleanAttribute, Directive, effect, ElementRef, inject, input } from '@angular/core';

const GUARD_MS = 500;

/**
 * Prevents accidental clicks on controls that start, end or delete something, or on rows with such
 * controls. When the control appears, or when one of the given values changes, the user may be about to
 * click what was there before. So the control ignores the pointer for a moment, but not the keyboard. The
 * values should say what a click does and, in a list, the position in the whole list. Don't use this on an
 * element with `animate.leave`, because its removal would wait for the guard to end.
 */
@Directive({
  selector: '[appClickGuard]',
  host: { '[style.pointer-events]': "catchesClicks() ? 'none' : null" },
})
export class ClickGuardDirective {
  readonly appClickGuard = input.required<readonly unknown[]>();
  /**
   * Set this on an empty layer above the controls. The layer catches clicks that would otherwise reach the
   * elements behind the controls.
   */
  readonly catchesClicks = input(false, { transform: booleanAttribute });

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    effect(() => {
      this.appClickGuard();
      const pointerEvents = this.catchesClicks() ? 'auto' : 'none';
      // A CSS animation would end at once for users who prefer reduced motion. This one doesn't.
      element.animate({ pointerEvents: [pointerEvents, pointerEvents] }, GUARD_MS);
    });
  }
}
