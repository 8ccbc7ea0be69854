import { afterNextRender, Directive, ElementRef, inject, Injector, signal } from '@angular/core';

/**
 * Reports whether an editor in this element has the focus, so that the page doesn't move the
 * element. The buttons of an editor count too, because the user may be about to click them.
 */
@Directive({
  selector: '[appWriting]',
  host: {
    '(focusin)': 'updateIsWriting()',
    '(focusout)': 'updateIsWriting()',
    // Clicks and keys can open or close an editor without moving the focus.
    '(click)': 'updateIsWriting()',
    '(keyup)': 'updateIsWriting()',
  },
})
export class WritingDirective {
  readonly isWriting = signal(false);

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);

  protected updateIsWriting(): void {
    // Waits for the next rendering, which adds or removes the editor's field.
    const findFocusedEditor = () => this.isWriting.set(this.hasFocusedEditor());
    afterNextRender({ read: findFocusedEditor }, { injector: this.injector });
  }

  private hasFocusedEditor(): boolean {
    // `:focus-within` would no longer match when the user switches to another window.
    const hasFocus = this.element.contains(document.activeElement);
    return hasFocus && this.element.querySelector(':read-write') !== null;
  }
}
