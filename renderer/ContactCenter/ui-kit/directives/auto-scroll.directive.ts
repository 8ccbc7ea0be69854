import { afterNextRender, Directive, ElementRef, inject, input } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { EMPTY, type Observable, switchMap } from 'rxjs';

/** Scrolls the parent to this element, for example to the selected entry when a menu opens. */
@Directive({ selector: '[appAutoScroll]' })
export class AutoScrollDirective {
  /** `false` turns scrolling off. An attribute without a value counts as `true`. */
  readonly appAutoScroll = input<boolean | ''>(true);
  /** When this observable emits, the parent scrolls to this element again. */
  readonly scrollToElement = input<Observable<unknown>>();
  /** The space to leave above the element, in px. */
  readonly scrollDifferent = input(0);

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  constructor() {
    afterNextRender(() => this.scroll());
    toObservable(this.scrollToElement)
      .pipe(
        switchMap((events) => events ?? EMPTY),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.scroll());
  }

  /** Scrolls the parent to this element. Returns false if scrolling is turned off. */
  scroll(): boolean {
    const isTurnedOff = this.appAutoScroll() === false;
    if (isTurnedOff) return false;
    const spaceAbove = this.scrollDifferent();
    this.element.parentElement?.scrollTo({
      top: this.element.offsetTop - spaceAbove,
      behavior: 'instant',
    });
    return true;
  }
}
