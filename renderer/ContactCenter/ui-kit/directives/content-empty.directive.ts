import { type AfterContentChecked, Directive, ElementRef, inject, input } from '@angular/core';

/** Marks a wrapper while there is nothing in its element, so that styles can hide it. */
@Directive({ selector: '[appContentEmpty]' })
export class ContentEmptyDirective implements AfterContentChecked {
  /** The element itself by default. */
  readonly appContentEmptyWrapper = input<HTMLElement>();
  readonly className = input('empty');

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  ngAfterContentChecked(): void {
    const isEmpty = this.element.childElementCount === 0 && !this.element.textContent?.trim();
    const wrapper = this.appContentEmptyWrapper() ?? this.element;
    wrapper.classList.toggle(this.className(), isEmpty);
  }
}
