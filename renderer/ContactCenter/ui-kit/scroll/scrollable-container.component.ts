/*
 * Wraps projected content in a scroll bar component and places the bar according to the padding of
 * the host element. The padding is read from the computed style after the first rendering and on
 * each window resize, and `positions` derives the offsets from it. Scrolling is delegated to the
 * child component, so the scroll methods can be called only once the view exists.
 */
import {
  afterNextRender,
  booleanAttribute,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { fromEvent, startWith } from 'rxjs';
import { VScrollDirective } from './scroll-edges.directive';
import { ScrollbarComponent } from './scrollbar.component';

/**
 * Users who prefer reduced motion get an instant jump instead, because `scrollTo` checks that
 * setting.
 */
const smooth = { durationMs: 100 };

/**
 * Scrolls vertically if the content is too tall. The scroll bar is in the right padding of this
 * element. Set `inner` in popups, so that the top and bottom padding scroll too.
 */
@Component({
  selector: 'app-scrollable-container',
  imports: [ScrollbarComponent, VScrollDirective],
  templateUrl: './scrollable-container.component.html',
  styleUrl: './scrollable-container.component.scss',
})
export class ScrollableContainerComponent {
  readonly dark = input(false, { transform: booleanAttribute });
  readonly inner = input(false, { transform: booleanAttribute });
  readonly rounded = input(false, { transform: booleanAttribute });
  readonly boundary = input<'all' | 'none' | 'top' | 'bottom'>('all');
  readonly borderBottomVisibility = input<'default' | 'has-scrollbar'>('default');
  readonly reachedTop = output();
  readonly reachedBottom = output();

  private readonly scrollbar = viewChild.required(ScrollbarComponent);
  /**
   * Kept as CSS lengths with their unit, because they are inserted into `calc()` and negated as
   * text. They stay at 0px until the first measurement.
   */
  private readonly paddings = signal({ top: '0px', right: '0px', bottom: '0px' });
  protected readonly positions = computed(() => {
    const { top, right, bottom } = this.paddings();
    // A top padding of 16px gives a `yStart` of -16px, which extends the bar across the padding.
    // `rounded` has no effect in this case.
    if (this.inner()) return { xStart: right, yStart: `-${top}`, yEnd: `-${bottom}` };
    // With a right padding of 24px, the result is 14px.
    const xStart = this.rounded() ? `calc(${right} - 10px)` : right;
    return { xStart, yStart: top, yEnd: bottom };
  });

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const destroyRef = inject(DestroyRef);
    afterNextRender(() => {
      // Reads the padding again after each resize, because it is smaller in narrow windows.
      fromEvent(window, 'resize')
        .pipe(startWith(null), takeUntilDestroyed(destroyRef))
        .subscribe(() => {
          const { paddingTop, paddingRight, paddingBottom } = getComputedStyle(host);
          this.paddings.set({ top: paddingTop, right: paddingRight, bottom: paddingBottom });
        });
    });
  }

  scrollToTop(): void {
    this.scrollbar().scrollTo({ top: 0 }, smooth);
  }

  scrollToBottom(): void {
    // This is more than the largest possible scroll position, and the browser limits it. With 1000
    // px of content in a viewport of 400 px, scrolling stops at 600.
    const { scrollHeight } = this.scrollbar().viewport;
    this.scrollbar().scrollTo({ top: scrollHeight }, smooth);
  }
}
