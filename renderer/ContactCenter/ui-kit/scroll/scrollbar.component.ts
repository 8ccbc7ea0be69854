import { CdkVirtualScrollViewport } from '@angular/cdk/scrolling';
import {
  afterNextRender,
  booleanAttribute,
  Component,
  contentChild,
  DestroyRef,
  type ElementRef,
  inject,
  input,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { observeResize } from '@core/utils/stream-operators.model';
import {
  debounceTime,
  defer,
  delay,
  fromEvent,
  map,
  merge,
  type Observable,
  share,
  Subject,
  timer,
} from 'rxjs';
import { measureOverflow, type Overflow } from './overflow.model';

const tabStops = 'a[href], button, input, textarea, select, [tabindex="0"]';

/** A scroll position in px. */
export type ScrollPlace = { top?: number; left?: number };
/** With 0 ms, scrolling isn't animated. */
export type ScrollOptions = { durationMs?: number };

/**
 * A container with native scrolling. If the content has its own virtual scroll viewport, only that
 * viewport scrolls. The public members work only after the first rendering.
 */
@Component({
  selector: 'app-scrollbar',
  template: `
    <div #viewport class="viewport">
      <div #content class="content"><ng-content /></div>
    </div>
  `,
  styleUrl: './scrollbar.component.scss',
  host: { '[class.virtual]': 'virtualViewport()', '[class.begins-at-end]': 'beginsAtEnd()' },
})
export class ScrollbarComponent {
  /**
   * Whether the end of the content is visible initially, for example the newest message of a
   * conversation. The visible items stay in place when items are added above or below.
   */
  readonly beginsAtEnd = input(false, { transform: booleanAttribute });

  protected readonly virtualViewport = contentChild(CdkVirtualScrollViewport, {
    descendants: true,
  });
  private readonly ownViewport = viewChild.required<ElementRef<HTMLElement>>('viewport');
  private readonly content = viewChild.required<ElementRef<HTMLElement>>('content');
  private readonly measurements = new Subject<void>();
  private animationFrameId = 0;

  constructor() {
    const destroyRef = inject(DestroyRef);
    afterNextRender(() => {
      const content = this.content().nativeElement;
      observeResize(content)
        .pipe(takeUntilDestroyed(destroyRef))
        .subscribe(() => this.updateTabStop(content));
    });
  }

  get viewport(): HTMLElement {
    return (this.virtualViewport()?.elementRef ?? this.ownViewport()).nativeElement;
  }

  get contentWrapper(): HTMLElement {
    return this.virtualViewport()?._contentWrapper.nativeElement ?? this.content().nativeElement;
  }

  /** Emits the viewport on each scroll event. */
  readonly scrolled = defer(() =>
    fromEvent(this.viewport, 'scroll', { passive: true }).pipe(map(() => this.viewport)),
  ).pipe(share());

  /** Emits the sides on which content is hidden, whenever they may have changed. */
  readonly overflow: Observable<Overflow> = defer(() =>
    merge(
      timer(0),
      this.scrolled,
      this.measurements,
      merge(fromEvent(window, 'resize'), observeResize(this.viewport)).pipe(delay(0)),
      // Debounced, because a list is often cleared and then immediately filled again.
      observeResize(this.contentWrapper).pipe(debounceTime(500)),
    ).pipe(map(() => measureOverflow(this.viewport, this.beginsAtEnd()))),
  ).pipe(share());

  /** Lets users scroll by keyboard if the content has no tab stop. */
  private updateTabStop(content: HTMLElement): void {
    const viewport = this.ownViewport().nativeElement;
    const { top, bottom, left, right } = measureOverflow(viewport, this.beginsAtEnd());
    const canScroll = top || bottom || left || right;
    const needsTabStop = canScroll && !content.querySelector(tabStops);
    if (needsTabStop) viewport.setAttribute('tabindex', '0');
    else viewport.removeAttribute('tabindex');
  }

  measure(): void {
    this.measurements.next();
  }

  scrollTo(place: ScrollPlace, { durationMs = 0 }: ScrollOptions = {}): void {
    cancelAnimationFrame(this.animationFrameId);
    const { viewport } = this;
    const currentPlace = { top: viewport.scrollTop, left: viewport.scrollLeft };
    const newPlace = { ...currentPlace, ...place };
    const prefersReducedMotion = matchMedia('(prefers-reduced-motion: reduce)').matches;
    if (!durationMs || prefersReducedMotion) {
      viewport.scrollTo({ ...newPlace, behavior: 'instant' });
    } else {
      this.animateScroll(currentPlace, newPlace, durationMs);
    }
  }

  private animateScroll(
    from: Required<ScrollPlace>,
    to: Required<ScrollPlace>,
    durationMs: number,
  ): void {
    const { viewport } = this;
    const startTime = performance.now();
    const showNextFrame = () => {
      const progress = Math.min(1, (performance.now() - startTime) / durationMs);
      const easedProgress = 1 - (1 - progress) ** 3;
      viewport.scrollTo({
        top: from.top + (to.top - from.top) * easedProgress,
        left: from.left + (to.left - from.left) * easedProgress,
        behavior: 'instant',
      });
      if (progress < 1) this.animationFrameId = requestAnimationFrame(showNextFrame);
    };
    showNextFrame();
  }

  /** Scrolls the element to the top of the viewport, or to `offset` px below the top. */
  scrollToElement(
    element: Element,
    { offset = 0, ...options }: ScrollOptions & { offset?: number } = {},
  ): void {
    const { viewport } = this;
    const distanceFromTop =
      element.getBoundingClientRect().top - viewport.getBoundingClientRect().top;
    this.scrollTo({ top: viewport.scrollTop + distanceFromTop - offset }, options);
  }
}
