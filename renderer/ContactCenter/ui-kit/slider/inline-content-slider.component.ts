/*
 * Shows the slide at `activeIndex`, the only state that the methods change. The flags for the
 * first and last slide and the slide to show are all derived from this index and the projected
 * slides, so they also follow when slides are added or removed.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, contentChildren, signal } from '@angular/core';
import { IconChevronLeftComponent, IconChevronRightComponent } from '@ui-kit/icons/icons.component';
import { ContentSlideItemComponent } from './content-slide-item.component';

/** Shows one `app-content-slide-item` at a time. Slides change only on a click. */
@Component({
  selector: 'app-inline-content-slider',
  imports: [IconChevronLeftComponent, IconChevronRightComponent, NgTemplateOutlet],
  templateUrl: './inline-content-slider.component.html',
  styleUrl: './inline-content-slider.component.scss',
})
export class InlineContentSliderComponent {
  protected readonly slides = contentChildren(ContentSlideItemComponent, { descendants: true });
  protected readonly activeIndex = signal(0);
  protected readonly isStart = computed(() => this.activeIndex() === 0);
  /**
   * Without slides, this compares 0 >= -1, so the slider is at its start and its end at once.
   */
  protected readonly isEnd = computed(() => this.activeIndex() >= this.slides().length - 1);
  protected readonly targetSlide = computed(() => this.slides()[this.activeIndex()]);

  /**
   * The index is not limited here, so callers must check `isEnd` first.
   */
  next(): void {
    this.activeIndex.update((index) => index + 1);
  }

  prev(): void {
    this.activeIndex.update((index) => index - 1);
  }

  setActive(index: number): void {
    this.activeIndex.set(index);
  }
}
