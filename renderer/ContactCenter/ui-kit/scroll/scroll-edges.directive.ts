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

/** Sets a class for each side with hidden content, and emits when a side is reached. */
@Directive()
abstract class ScrollEdgesDirective {
  readonly loaded = output<ScrollbarComponent>();

  private readonly scrollbar = inject(ScrollbarComponent);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly destroyRef = inject(DestroyRef);

  constructor() {
    afterNextRender(() => {
      this.loaded.emit(this.scrollbar);
      this.followEdges();
    });
  }

  protected abstract followEdges(): void;

  protected follow(
    isHidden: (overflow: Overflow) => boolean,
    className: string,
    reached?: OutputEmitterRef<void>,
  ): void {
    this.scrollbar.overflow
      .pipe(map(isHidden), distinctUntilChanged(), takeUntilDestroyed(this.destroyRef))
      .subscribe((hidden) => {
        this.element.classList.toggle(className, hidden);
        if (!hidden) reached?.emit();
      });
  }
}

@Directive({ selector: 'app-scrollbar[appVScroll]' })
export class VScrollDirective extends ScrollEdgesDirective {
  readonly reachedTop = output();
  readonly reachedBottom = output();

  protected followEdges(): void {
    this.follow(({ top }) => top, 'overflow-top', this.reachedTop);
    this.follow(({ top, bottom }) => top || bottom, 'overflow-has-scrollbar');
    this.follow(({ bottom }) => bottom, 'overflow-bottom', this.reachedBottom);
  }
}

@Directive({ selector: 'app-scrollbar[appHScroll]' })
export class HScrollDirective extends ScrollEdgesDirective {
  readonly reachedLeft = output();
  readonly reachedRight = output();

  protected followEdges(): void {
    this.follow(({ left }) => left, 'overflow-left', this.reachedLeft);
    this.follow(({ left, right }) => left || right, 'overflow-has-scrollbar');
    this.follow(({ right }) => right, 'overflow-right', this.reachedRight);
  }
}

/** The variant for tables, which scroll in both directions. */
@Directive({ selector: 'app-scrollbar[appScrollTable]', host: { '(focusin)': 'reveal($event)' } })
export class ScrollTableDirective extends ScrollEdgesDirective {
  readonly reachedTop = output();
  readonly reachedBottom = output();
  readonly reachedLeft = output();
  readonly reachedRight = output();

  protected followEdges(): void {
    this.follow(({ top }) => top, 'table-overflow-top', this.reachedTop);
    this.follow(({ bottom }) => bottom, 'table-overflow-bottom', this.reachedBottom);
    this.follow(({ left }) => left, 'table-overflow-left', this.reachedLeft);
    this.follow(({ right }) => right, 'table-overflow-right', this.reachedRight);
  }

  /** The browser leaves a control where it is that lies partly outside, or below the first column. */
  protected reveal({ target }: FocusEvent): void {
    if (target instanceof Element && target.matches(':focus-visible')) {
      target.scrollIntoView({ block: 'nearest', inline: 'nearest' });
    }
  }
}
