import {
  afterNextRender,
  computed,
  DestroyRef,
  Directive,
  ElementRef,
  inject,
  Injector,
  input,
  signal,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { deepEqual } from '@core/utils/object-utils.model';
import { observeResize } from '@core/utils/stream-operators.model';
import { findControls } from '@ui-kit/directives/arrow-keys.directive';
import { fromEvent, merge } from 'rxjs';
import { addHeights, findRowWindow } from './row-window.model';

/** Rows that are built ahead, in px. */
const margin = 150;

function findScroller(element: Element): Element {
  const parent = element.parentElement;
  if (!parent || getComputedStyle(parent).overflowY !== 'visible') return parent ?? element;
  return findScroller(parent);
}

/**
 * Tells which rows of a long list are on screen, or nearly. Only these are to be built, between two
 * spacers as high as `above` and `below`.
 */
@Directive({ selector: '[appRowWindow]', exportAs: 'rowWindow' })
export class RowWindowDirective {
  /** The height of each row in px. A row may turn out higher: the browser keeps what is read in place. */
  readonly appRowWindow = input.required<readonly number[]>();

  private readonly injector = inject(Injector);
  private readonly list = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly ends = computed(() => addHeights(this.appRowWindow()));
  /** What is seen of the list, in px from its top. */
  private readonly seen = signal({ top: 0, bottom: 300 });
  readonly window = computed(
    () => findRowWindow(this.ends(), this.seen().top - margin, this.seen().bottom + margin),
    { equal: deepEqual },
  );

  constructor() {
    const destroyRef = inject(DestroyRef);
    afterNextRender(() => {
      const scroller = findScroller(this.list);
      merge(fromEvent(scroller, 'scroll', { passive: true }), observeResize(scroller))
        .pipe(takeUntilDestroyed(destroyRef))
        .subscribe(() => this.measure(scroller));
    });
  }

  scrollToTop(): void {
    findScroller(this.list).scrollTo({ top: 0, behavior: 'instant' });
  }

  /** The focused row may go; the first one in view takes over, so that the keys go on working. */
  private keepFocus(scroller: Element): void {
    const takeFocus = () => {
      if (document.activeElement !== document.body) return;
      const { top } = scroller.getBoundingClientRect();
      const controls = findControls(this.list);
      const seen = controls.find((control) => control.getBoundingClientRect().top >= top);
      // On a fast way down all of them may have passed already.
      (seen ?? controls.at(-1))?.focus({ preventScroll: true });
    };
    afterNextRender(takeFocus, { injector: this.injector });
  }

  private measure(scroller: Element): void {
    const { top, bottom } = scroller.getBoundingClientRect();
    const { top: listTop } = this.list.getBoundingClientRect();
    this.seen.set({ top: top - listTop, bottom: bottom - listTop });
    if (this.list.contains(document.activeElement)) this.keepFocus(scroller);
  }
}
