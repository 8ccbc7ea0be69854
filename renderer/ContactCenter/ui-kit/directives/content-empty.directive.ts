import { type AfterContentChecked, Directive, ElementRef, inject, input } from '@angular/core';

/** Sets a class on a wrapper while this element is empty, so that styles can hide the wrapper. */
@Directive({ selector: '[appContentEmpty]' })
export class ContentEmptyDirective implements AfterContentChecked {
  /** The element that gets the class. Defaults to the directive's own element. */
  readonly appContentEmptyWrapper = input<HTMLElement>();
  readonly className = input('empty');

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  ngAfterContentChecked(): void {
    const isEmpty = this.element.childElementCount === 0 && !this.element.textContent?.trim();
    const wrapper = this.appContentEmptyWrapper() ?? this.element;
    wrapper.classList.toggle(this.className(), isEmpty);
  }
}
