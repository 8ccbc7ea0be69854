import { afterNextRender, Directive, ElementRef, inject, Injector, signal } from '@angular/core';

/**
 * Reports whether the user is editing text in this element, so that the page can keep the element
 * in place. This includes a focused button of an open editor, which must not move away just before
 * the user clicks it.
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
    // When an editor opens or closes, its field appears or disappears only with the next rendering.
    const findFocusedEditor = () => this.isWriting.set(this.hasFocusedEditor());
    afterNextRender({ read: findFocusedEditor }, { injector: this.injector });
  }

  private hasFocusedEditor(): boolean {
    // `:focus-within` would no longer match when the user switches to another window.
    const hasFocus = this.element.contains(document.activeElement);
    return hasFocus && this.element.querySelector(':read-write') !== null;
  }
}
