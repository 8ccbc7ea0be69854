import {
  afterNextRender,
  computed,
  DestroyRef,
  Directive,
  ElementRef,
  inject,
  Injector,
  input,
  linkedSignal,
  signal,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { deepEqual } from '@core/utils/object-utils.model';
import { observeResize } from '@core/utils/stream-operators.model';
import { findControls } from '@ui-kit/directives/arrow-keys.directive';
import { fromEvent, map, merge, type Observable, switchMap, timer } from 'rxjs';
import { addHeights, findRowWindow } from './row-window.model';

const MARGIN_IN_PX = 150;

/** Returns all ancestors that can hide part of the element, nearest first. */
function findScrollers(element: Element): [Element, ...Element[]] {
  const scrollers: Element[] = [];
  for (let parent = element.parentElement; parent; parent = parent.parentElement) {
    const { display, overflowY } = getComputedStyle(parent);
    const hasBox = display !== 'contents';
    if (hasBox && overflowY !== 'visible') scrollers.push(parent);
  }
  const [nearestScroller = document.documentElement, ...outerScrollers] = scrollers;
  return [nearestScroller, ...outerScrollers];
}

/** Emits when one of the elements is scrolled or resized. */
function observeScrollers(scrollers: readonly Element[]): Observable<unknown> {
  const changes = scrollers.flatMap((scroller) => [
    fromEvent(scroller, 'scroll', { passive: true }),
    observeResize(scroller),
  ]);
  return merge(...changes);
}

/**
 * Determines which rows of a long list are visible. The parent component renders only these rows,
 * between two spacers with the heights `above` and `below`.
 */
@Directive({
  selector: '[appRowWindow]',
  exportAs: 'rowWindow',
  host: { class: 'row-window' },
})
export class RowWindowDirective {
  /**
   * The estimated height of each row in px. If a row is taller, the browser's scroll anchoring
   * keeps the visible rows in place.
   */
  readonly appRowWindow = input.required<readonly number[]>();
  /**
   * The expected height of the visible part in px. Used until the real height has been measured.
   */
  readonly expectedHeight = input<number>();

  private readonly injector = inject(Injector);
  private readonly list = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly rowEnds = computed(() => addHeights(this.appRowWindow()));
  /** The visible part of the list, in px from the top of the list. */
  private readonly visiblePart = linkedSignal(() => ({
    top: 0,
    bottom: this.expectedHeight() ?? 450,
  }));
  readonly visibleHeight = computed(() => this.visiblePart().bottom - this.visiblePart().top);
  /**
   * The height in px of the areas above and below the visible part in which rows are rendered too.
   * Initially 0, so that the visible rows appear sooner.
   */
  private readonly margin = signal(0);
  readonly window = computed(
    () => {
      const { top, bottom } = this.visiblePart();
      return findRowWindow(this.rowEnds(), top - this.margin(), bottom + this.margin());
    },
    { equal: deepEqual },
  );

  constructor() {
    const destroyRef = inject(DestroyRef);
    afterNextRender(() => {
      // Measures in a later task, so that the browser calculates the layout only once for all new
      // elements.
      timer(0)
        .pipe(
          map(() => findScrollers(this.list)),
          switchMap((scrollers) => observeScrollers(scrollers).pipe(map(() => scrollers))),
          takeUntilDestroyed(destroyRef),
        )
        .subscribe((scrollers) => {
          this.measureVisiblePart(scrollers);
          this.keepFocusInList();
          const hasMargin = this.margin() > 0;
          if (!hasMargin) this.addMarginLater();
        });
    });
  }

  private addMarginLater(): void {
    const addMargin = () => setTimeout(() => this.margin.set(MARGIN_IN_PX));
    afterNextRender(addMargin, { injector: this.injector });
  }

  scrollToTop(): void {
    findScrollers(this.list)[0].scrollTo({ top: 0, behavior: 'instant' });
  }

  /**
   * Scrolls down by `addedHeight` px, so that the visible rows don't move when the rows above them
   * grow.
   */
  keepRowsInPlace(addedHeight: number): void {
    const [scroller] = findScrollers(this.list);
    const newScrollTop = scroller.scrollTop + addedHeight;
    this.visiblePart.update(({ top, bottom }) => ({
      top: top + addedHeight,
      bottom: bottom + addedHeight,
    }));
    const scrollToVisibleRows = () => scroller.scrollTo({ top: newScrollTop, behavior: 'instant' });
    afterNextRender(scrollToVisibleRows, { injector: this.injector });
  }

  /** If the focused row is removed, the focus moves to the first visible row. */
  private keepFocusInList(): void {
    const { activeElement: focusedElement } = document;
    if (!focusedElement || !this.list.contains(focusedElement)) return;
    const focusVisibleRow = () => {
      const wasRowRemoved = !focusedElement.isConnected;
      // On a slow computer, the user may have focused the search before the row is removed.
      const isNothingFocused = document.activeElement === document.body;
      if (!wasRowRemoved || !isNothingFocused) return;
      const visibleTop = this.list.getBoundingClientRect().top + this.visiblePart().top;
      const controls = findControls(this.list);
      const firstVisibleControl = controls.find(
        (control) => control.getBoundingClientRect().top >= visibleTop,
      );
      // During fast scrolling, even the newly rendered rows may already be out of view.
      const controlToFocus = firstVisibleControl ?? controls.at(-1);
      controlToFocus?.focus({ preventScroll: true });
    };
    afterNextRender(focusVisibleRow, { injector: this.injector });
  }

  private measureVisiblePart(scrollers: readonly Element[]): void {
    const scrollerBoxes = scrollers.map((scroller) => scroller.getBoundingClientRect());
    const visibleTop = Math.max(...scrollerBoxes.map(({ top }) => top));
    const lowestVisibleY = Math.min(...scrollerBoxes.map(({ bottom }) => bottom));
    const isOutOfView = lowestVisibleY < visibleTop;
    const visibleBottom = isOutOfView ? visibleTop : lowestVisibleY;
    const { top: listTop } = this.list.getBoundingClientRect();
    this.visiblePart.set({ top: visibleTop - listTop, bottom: visibleBottom - listTop });
  }
}
