import {
  booleanAttribute,
  Component,
  type ElementRef,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { merge, switchMap } from 'rxjs';
import { deepEqual } from '@core/utils/object-utils.model';
import { observeResize } from '@core/utils/stream-operators.model';
import { RoundButtonComponent } from '@ui-kit/buttons/round-button.component';
import { IconChevronLeftComponent, IconChevronRightComponent } from '@ui-kit/icons/icons.component';
import { HideScrollbarDirective } from './hide-scrollbar.directive';
import { measureOverflow } from './overflow.model';

const scrollDistancePx = 150;
/** The width of the fade behind a scroll button, which is wider than the button. */
const fadeWidthPx = 32;

/** A row that scrolls horizontally, with a scroll button on each side where content is hidden. */
@Component({
  selector: 'app-scroll-strip',
  imports: [
    HideScrollbarDirective,
    IconChevronLeftComponent,
    IconChevronRightComponent,
    RoundButtonComponent,
  ],
  template: `
    <div #scroller appHideScrollbar (scroll)="handleScroll()">
      <div #content class="content"><ng-content /></div>
    </div>
    @if (overflow().left) {
      <div class="veil left"></div>
      <button
        app-round-button
        type="button"
        class="left"
        aria-label="Scroll left"
        tabindex="-1"
        filled
        [dark]="dark()"
        (click)="scrollBy(-scrollDistancePx)"
      >
        <app-icon-chevron-left icon />
      </button>
    }
    @if (overflow().right) {
      <div class="veil right"></div>
      <button
        app-round-button
        type="button"
        class="right"
        aria-label="Scroll right"
        tabindex="-1"
        filled
        [dark]="dark()"
        (click)="scrollBy(scrollDistancePx)"
      >
        <app-icon-chevron-right icon />
      </button>
    }
  `,
  styles: `
    :host {
      --ground: var(--strip-ground, var(--surface));

      position: relative;
      display: block;
      min-width: 0;
    }
    .content {
      width: max-content;
      min-width: 100%;
    }
    button {
      position: absolute;
      top: calc(50% - 12px);
    }
    .left {
      left: 0;
    }
    .right {
      right: 0;
    }
    .veil {
      position: absolute;
      top: 0;
      bottom: 1px;
      width: 32px;
      background: linear-gradient(90deg, var(--ground) 75%, transparent);
      pointer-events: none;
    }
    .veil.right {
      scale: -1 1;
    }
  `,
})
export class ScrollStripComponent {
  readonly dark = input(false, { transform: booleanAttribute });

  private readonly scroller = viewChild.required<ElementRef<HTMLElement>>('scroller');
  private readonly content = viewChild.required<ElementRef<HTMLElement>>('content');
  protected readonly scrollDistancePx = scrollDistancePx;
  /**
   * The element that `reveal` has scrolled to. Null once the user has scrolled any part of the
   * element out of view.
   */
  private revealedElement: Element | null = null;
  protected readonly overflow = signal({ left: false, right: false }, { equal: deepEqual });

  constructor() {
    toObservable(this.content)
      .pipe(
        switchMap(({ nativeElement: content }) =>
          merge(observeResize(this.scroller().nativeElement), observeResize(content)),
        ),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        this.updateOverflow();
        // Scrolls to the element again, because its neighbours may have become wider.
        if (this.revealedElement) this.reveal(this.revealedElement);
      });
  }

  /** Scrolls until the element is fully visible and not covered by a scroll button. */
  reveal(element: Element): void {
    this.revealedElement = element;
    const left = this.measureScrollDistance(element);
    if (left) this.scroller().nativeElement.scrollBy({ left });
  }

  protected handleScroll(): void {
    this.updateOverflow();
    if (!this.revealedElement) return;
    const isPartlyHidden = Math.abs(this.measureScrollDistance(this.revealedElement)) >= 1;
    if (isPartlyHidden) this.revealedElement = null;
  }

  /** Returns how far to scroll to show the element, in px. Negative values scroll to the left. */
  private measureScrollDistance(element: Element): number {
    const scroller = this.scroller().nativeElement;
    if (scroller.scrollWidth <= scroller.clientWidth) return 0;
    const scrollerBox = scroller.getBoundingClientRect();
    const elementBox = element.getBoundingClientRect();
    // A scroll button never covers the first or last element, because the row ends there.
    const leftFadeWidth = element.previousElementSibling ? fadeWidthPx : 0;
    const rightFadeWidth = element.nextElementSibling ? fadeWidthPx : 0;
    const visibleLeft = scrollerBox.left + leftFadeWidth;
    const visibleRight = scrollerBox.right - rightFadeWidth;
    if (elementBox.left < visibleLeft) return elementBox.left - visibleLeft;
    if (elementBox.right > visibleRight) return elementBox.right - visibleRight;
    return 0;
  }

  protected scrollBy(left: number): void {
    this.scroller().nativeElement.scrollBy({ left, behavior: 'smooth' });
  }

  protected updateOverflow(): void {
    const { left, right } = measureOverflow(this.scroller().nativeElement);
    this.overflow.set({ left, right });
  }
}
