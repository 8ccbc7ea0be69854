import { DestroyRef, Directive, inject, output } from '@angular/core';

const LONG_PRESS_MS = 600;

/** Emits short and long presses. A long press is emitted while the button is still held down. */
@Directive({
  selector: 'button[appLongPress]',
  host: {
    '(pointerdown)': 'press($event)',
    '(pointerup)': 'release()',
    '(pointerleave)': 'release()',
    '(pointercancel)': 'release()',
    '(mousedown)': '$event.preventDefault()', // Keeps focus in the field that the keys type into
    '(click)': 'pressByKeyboard($event)',
  },
})
export class LongPressDirective {
  readonly shortPress = output();
  readonly longPress = output();

  /** Fires when the button has been held down long enough for a long press. */
  private timer: ReturnType<typeof setTimeout> | null = null;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.stopTimer());
  }

  protected press({ button }: PointerEvent): void {
    if (button !== 0 || this.timer !== null) return;
    this.timer = setTimeout(() => {
      this.timer = null;
      this.longPress.emit();
    }, LONG_PRESS_MS);
  }

  protected release(): void {
    if (this.timer === null) return;
    this.stopTimer();
    this.shortPress.emit();
  }

  /** Handles Enter and the space bar, which trigger a click without any pointer events. */
  protected pressByKeyboard({ detail }: MouseEvent): void {
    if (detail === 0) this.shortPress.emit();
  }

  private stopTimer(): void {
    if (this.timer !== null) clearTimeout(this.timer);
    this.timer = null;
  }
}
