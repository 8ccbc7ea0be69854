import { afterNextRender, Directive, ElementRef, inject, Injector, signal } from '@angular/core';

/**
 * Reports whether the user is editing text in this element. A focused button of an open editor counts, too.
 * Otherwise a page that updates after the editing could move the button away before it is clicked.
 */
@Directive({
  selector: '[appWriting]',
  host: {
    '(focusin)': 'update()',
    '(focusout)': 'update()',
    // Clicks and keys can open or close an editor without moving the focus.
    '(click)': 'update()',
    '(keyup)': 'update()',
  },
})
export class WritingDirective {
  readonly isWriting = signal(false);

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);

  protected update(): void {
    // An editor that has just opened or closed changes its field only with the next rendering.
    afterNextRender(
      { read: () => this.isWriting.set(this.hasFocusedEditor()) },
      { injector: this.injector },
    );
  }

  private hasFocusedEditor(): boolean {
    // Unlike `:focus-within`, this stays true while another window has the focus.
    const hasFocus = this.element.contains(document.activeElement);
    return hasFocus && this.element.querySelector(':read-write') !== null;
  }
}
