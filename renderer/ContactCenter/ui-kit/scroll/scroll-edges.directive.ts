import {
  afterNextRender,
  DestroyRef,
  Directive,
  ElementRef,
  inject,
  output,
  type OutputEmitterRef,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { distinctUntilChanged, map } from 'rxjs';
import type { Overflow } from './overflow.model';
import { ScrollbarComponent } from './scrollbar.component';

/**
 * Sets a class for each side on which content is hidden. Emits when no more content is hidden on a
 * side, either because the user has scrolled to the end or because all content fits.
 */
@Directive()
abstract class ScrollEdgesDirective {
  readonly loaded = output<ScrollbarComponent>();

  private readonly scrollbar = inject(ScrollbarComponent);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly destroyRef = inject(DestroyRef);

  constructor() {
    afterNextRender(() => {
      this.loaded.emit(this.scrollbar);
      this.trackEdges();
    });
  }

  protected abstract trackEdges(): void;

  protected markHiddenContent(
    hasHiddenContent: (overflow: Overflow) => boolean,
    className: string,
    edgeReached?: OutputEmitterRef<void>,
  ): void {
    this.scrollbar.overflow
      .pipe(map(hasHiddenContent), distinctUntilChanged(), takeUntilDestroyed(this.destroyRef))
      .subscribe((isContentHidden) => {
        this.element.classList.toggle(className, isContentHidden);
        if (!isContentHidden) edgeReached?.emit();
      });
  }
}

@Directive({ selector: 'app-scrollbar[appVScroll]' })
export class VScrollDirective extends ScrollEdgesDirective {
  readonly reachedTop = output();
  readonly reachedBottom = output();

  protected trackEdges(): void {
    this.markHiddenContent(({ top }) => top, 'overflow-top', this.reachedTop);
    this.markHiddenContent(({ top, bottom }) => top || bottom, 'overflow-has-scrollbar');
    this.markHiddenContent(({ bottom }) => bottom, 'overflow-bottom', this.reachedBottom);
  }
}

@Directive({ selector: 'app-scrollbar[appHScroll]' })
export class HScrollDirective extends ScrollEdgesDirective {
  readonly reachedLeft = output();
  readonly reachedRight = output();

  protected trackEdges(): void {
    this.markHiddenContent(({ left }) => left, 'overflow-left', this.reachedLeft);
    this.markHiddenContent(({ left, right }) => left || right, 'overflow-has-scrollbar');
    this.markHiddenContent(({ right }) => right, 'overflow-right', this.reachedRight);
  }
}

/** Like `appVScroll` and `appHScroll` together, for tables that scroll in both directions. */
@Directive({ selector: 'app-scrollbar[appScrollTable]', host: { '(focusin)': 'reveal($event)' } })
export class ScrollTableDirective extends ScrollEdgesDirective {
  readonly reachedTop = output();
  readonly reachedBottom = output();
  readonly reachedLeft = output();
  readonly reachedRight = output();

  protected trackEdges(): void {
    this.markHiddenContent(({ top }) => top, 'table-overflow-top', this.reachedTop);
    this.markHiddenContent(({ bottom }) => bottom, 'table-overflow-bottom', this.reachedBottom);
    this.markHiddenContent(({ left }) => left, 'table-overflow-left', this.reachedLeft);
    this.markHiddenContent(({ right }) => right, 'table-overflow-right', this.reachedRight);
  }

  /**
   * Scrolls a focused control fully into view. By default, the browser doesn't scroll if the
   * control is only partly hidden or covered by the first column.
   */
  protected reveal({ target }: FocusEvent): void {
    if (target instanceof Element && target.matches(':focus-visible')) {
      target.scrollIntoView({ block: 'nearest', inline: 'nearest' });
    }
  }
}
