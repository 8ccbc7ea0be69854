import { NgComponentOutlet } from '@angular/common';
import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  effect,
  type ElementRef,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { observeResize } from '@core/utils/stream-operators.model';
import { RoundButtonComponent } from '@ui-kit/buttons/round-button.component';
import { IconChevronLeftComponent, IconChevronRightComponent } from '@ui-kit/icons/icons.component';
import { type OptionsMenuOption, OptionsMenuComponent } from '@ui-kit/menus/options-menu.component';
import { HideScrollbarDirective } from '@ui-kit/scroll/hide-scrollbar.directive';
import { isBlankTooltip } from '@ui-kit/tooltip/tooltip.model';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { switchMap } from 'rxjs';
import { TabButtonComponent } from './tab-button.component';
import { findNextTab, type TabListTab, type TabVariant } from './tab-list.model';

const scrollDistance = 150; // px
const scrollControlWidth = 32; // px

/**
 * A row of tabs. The caller renders the panels and sets `selected` when `tabSelected` emits. The
 * content of the element is shown as actions on the right.
 */
@Component({
  selector: 'app-tab-list',
  imports: [
    HideScrollbarDirective,
    IconChevronLeftComponent,
    IconChevronRightComponent,
    NgComponentOutlet,
    OptionsMenuComponent,
    RoundButtonComponent,
    TabButtonComponent,
    TooltipDirective,
  ],
  templateUrl: './tab-list.component.html',
  styleUrl: './tab-list.component.scss',
  host: {
    '[class.bordered]': `variant() === 'bordered'`,
    '[class.dark]': 'dark()',
  },
})
export class TabListComponent {
  readonly tabs = input.required<readonly TabListTab[]>();
  readonly selected = input.required<number | null>();
  readonly variant = input<TabVariant>('bordered');
  readonly dark = input(false, { transform: booleanAttribute });
  readonly options = input<readonly OptionsMenuOption[]>([]);
  readonly loading = input(false, { transform: booleanAttribute });
  readonly tabSelected = output<number>();

  private readonly strip = viewChild.required<ElementRef<HTMLElement>>('strip');
  protected readonly showLeftScrollControl = signal(false);
  protected readonly showRightScrollControl = signal(false);
  protected readonly isBlankTooltip = isBlankTooltip;

  constructor() {
    effect(() => {
      const selected = this.selected() ?? -1;
      const { length } = this.tabs();
      if (selected < length) return;
      throw new Error(
        `Selected index is ${selected} (the ${selected + 1} tab) but the total amount of tabs is ${length}. Check inputs.`,
      );
    });
    toObservable(this.strip)
      .pipe(
        switchMap(({ nativeElement }) => observeResize(nativeElement)),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        this.showTab(this.selected());
        this.updateScrollControls();
      });
    afterRenderEffect(() => {
      this.tabs(); // an icon makes them wider
      this.showTab(this.selected());
    });
    afterRenderEffect(() => {
      this.tabs();
      this.variant();
      this.loading();
      this.updateScrollControls();
    });
  }

  protected handleTabClick(index: number): void {
    if (index !== this.selected()) this.tabSelected.emit(index);
  }

  /** The arrow keys only move the focus. Enter and Space select the focused tab. */
  protected onKeydown(event: KeyboardEvent): void {
    if (event.key !== 'ArrowLeft' && event.key !== 'ArrowRight') return;
    const buttons = [
      ...this.strip().nativeElement.querySelectorAll<HTMLButtonElement>('[role=tab]'),
    ];
    if (!buttons.length) return;
    const focused = buttons.findIndex((button) => button === document.activeElement);
    const start = focused < 0 ? (this.selected() ?? -1) : focused;
    buttons[findNextTab(buttons, start, event.key === 'ArrowLeft' ? -1 : 1)]?.focus();
    event.preventDefault();
  }

  protected scrollTabs(direction: 'l' | 'r'): void {
    const left = direction === 'l' ? -scrollDistance : scrollDistance;
    this.strip().nativeElement.scrollBy({ left, behavior: 'smooth' });
  }

  /** The caller may select a tab that is scrolled out of view. */
  private showTab(index: number | null): void {
    const { nativeElement: strip } = this.strip();
    const tab = index === null ? null : strip.children[index];
    if (!tab) return;
    if (strip.scrollWidth <= strip.clientWidth) return;
    const [outer, inner] = [strip.getBoundingClientRect(), tab.getBoundingClientRect()];
    // The scroll controls stand over the others, but not over the first and the last one.
    const left = outer.left + (tab.previousElementSibling ? scrollControlWidth : 0);
    const right = outer.right - (tab.nextElementSibling ? scrollControlWidth : 0);
    const hidden = Math.min(0, inner.left - left) || Math.max(0, inner.right - right);
    if (hidden) strip.scrollBy({ left: hidden });
  }

  protected updateScrollControls(): void {
    const { scrollLeft, scrollWidth, clientWidth } = this.strip().nativeElement;
    const hidden = scrollWidth - clientWidth;
    this.showLeftScrollControl.set(hidden > 1 && scrollLeft > 0);
    this.showRightScrollControl.set(hidden > 1 && scrollLeft < hidden - 1);
  }
}
