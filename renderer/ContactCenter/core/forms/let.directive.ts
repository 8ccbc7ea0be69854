/*
 * Renders the template once, with a context whose getters read the directive's input. A changed
 * value therefore reaches the existing view through change detection, without a new view or
 * context.
 */
import { Directive, inject, input, TemplateRef, ViewContainerRef } from '@angular/core';

class LetContext<T> {
  constructor(private readonly directive: LetDirective<T>) {}

  get $implicit(): T {
    return this.directive.appLet();
  }

  get appLet(): T {
    return this.directive.appLet();
  }
}

/** Declares a template variable. Unlike `@if`, renders the content even for falsy values. */
@Directive({ selector: '[appLet]' })
export class LetDirective<T> {
  readonly appLet = input.required<T>();

  constructor() {
    const template = inject<TemplateRef<LetContext<T>>>(TemplateRef);
    // The input has no value yet at this point, and reading a required input too early throws. The
    // context therefore takes the directive, not the value.
    inject(ViewContainerRef).createEmbeddedView(template, new LetContext(this));
  }

  static ngTemplateContextGuard<T>(_: LetDirective<T>, context: unknown): context is LetContext<T> {
    return context instanceof LetContext;
  }
}
