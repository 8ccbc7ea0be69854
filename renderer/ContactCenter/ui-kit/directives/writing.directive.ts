import { afterNextRender, Directive, ElementRef, inject, Injector, signal } from '@angular/core';

/**
 * Tells whether the user is writing in its element. The buttons of an open editor count too, or a page
 * that changes as soon as the user leaves the field would move them away from under the click.
 */
@Directive({
  selector: '[appWriting]',
  host: {
    '(focusin)': 'update()',
    '(focusout)': 'update()',
    // Can open and close an editor without moving the focus.
    '(click)': 'update()',
    '(keyup)': 'update()',
  },
})
export class WritingDirective {
  readonly isWriting = signal(false);

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);

  protected update(): void {
    // Only then is the field of an editor that has just opened or closed writable or not.
    afterNextRender({ read: () => this.isWriting.set(this.check()) }, { injector: this.injector });
  }

  private check(): boolean {
    // Unlike `:focus-within`, this stays true while another window is in front.
    const hasFocus = this.element.contains(document.activeElement);
    return hasFocus && this.element.querySelector(':read-write') !== null;
  }
}
