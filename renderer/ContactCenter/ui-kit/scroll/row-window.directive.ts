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
import { fromEvent, map, merge, switchMap, timer } from 'rxjs';
import { addHeights, findRowWindow } from './row-window.model';

const MARGIN_IN_PX = 150;

/** Returns whatever may cut the element off, the nearest first. */
function findScrollers(element: Element): [Element, ...Element[]] {
  const outer: Element[] = [];
  for (let parent = element.parentElement; parent; parent = parent.parentElement) {
    const { display, overflowY } = getComputedStyle(parent);
    // Without a box of its own, an element cuts nothing.
    if (overflowY !== 'visible' && display !== 'contents') outer.push(parent);
  }
  const [nearest = document.documentElement, ...others] = outer;
  return [nearest, ...others];
}

/**
 * Determines the visible rows of a long list. Render only these, between two spacers with the
 * heights `above` and `below`.
 */
@Directive({
  selector: '[appRowWindow]',
  exportAs: 'rowWindow',
  host: { class: 'row-window' },
})
export class RowWindowDirective {
  /** The estimated height of each row in px. Scroll anchoring compensates for higher rows. */
  readonly appRowWindow = input.required<readonly number[]>();
  /** The height of the visible part in px, if it is known before it is measured. */
  readonly expectedHeight = input<number>();

  private readonly injector = inject(Injector);
  private readonly list = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly ends = computed(() => addHeights(this.appRowWindow()));
  /** The visible part of the list, in px from its top. */
  private readonly seen = linkedSignal(() => ({ top: 0, bottom: this.expectedHeight() ?? 450 }));
  readonly seenHeight = computed(() => this.seen().bottom - this.seen().top);
  /** The height of the rows rendered outside of the visible area, which come last. */
  private readonly margin = signal(0);
  readonly window = computed(
    () => {
      const { top, bottom } = this.seen();
      return findRowWindow(this.ends(), top - this.margin(), bottom + this.margin());
    },
    { equal: deepEqual },
  );

  constructor() {
    const destroyRef = inject(DestroyRef);
    afterNextRender(() => {
      // In a task of its own, because the browser then lays out everything that is new.
      timer(0)
        .pipe(
          map(() => findScrollers(this.list)),
          switchMap((scrollers) => {
            const changes = scrollers.flatMap((scroller) => [
              fromEvent(scroller, 'scroll', { passive: true }),
              observeResize(scroller),
            ]);
            return merge(...changes).pipe(map(() => scrollers));
          }),
          takeUntilDestroyed(destroyRef),
        )
        .subscribe((scrollers) => {
          this.measure(scrollers);
          if (this.margin() > 0) return;
          const widen = () => setTimeout(() => this.margin.set(MARGIN_IN_PX));
          afterNextRender(widen, { injector: this.injector });
        });
    });
  }

  scrollToTop(): void {
    findScrollers(this.list)[0].scrollTo({ top: 0, behavior: 'instant' });
  }

  /** Keeps the visible rows in their place when those above them change by so much, in px. */
  follow(change: number): void {
    const [scroller] = findScrollers(this.list);
    const top = scroller.scrollTop + change;
    this.seen.update((seen) => ({ top: seen.top + change, bottom: seen.bottom + change }));
    const scroll = () => scroller.scrollTo({ top, behavior: 'instant' });
    afterNextRender(scroll, { injector: this.injector });
  }

  /** Moves the focus to the first visible row when the focused one is removed. */
  private keepFocus(focused: Element): void {
    const takeFocus = () => {
      if (focused.isConnected) return;
      const top = this.list.getBoundingClientRect().top + this.seen().top;
      const controls = findControls(this.list);
      const seen = controls.find((control) => control.getBoundingClientRect().top >= top);
      // During fast scrolling the new rows may already be out of view.
      (seen ?? controls.at(-1))?.focus({ preventScroll: true });
    };
    afterNextRender(takeFocus, { injector: this.injector });
  }

  private measure(scrollers: readonly Element[]): void {
    const places = scrollers.map((scroller) => scroller.getBoundingClientRect());
    const top = Math.max(...places.map((place) => place.top));
    // Scrolled out of an outer one, the list has no visible part.
    const bottom = Math.max(top, Math.min(...places.map((place) => place.bottom)));
    const { top: listTop } = this.list.getBoundingClientRect();
    this.seen.set({ top: top - listTop, bottom: bottom - listTop });
    const { activeElement } = document;
    if (activeElement && this.list.contains(activeElement)) this.keepFocus(activeElement);
  }
}
