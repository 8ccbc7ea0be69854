/*
 * Shows a row of tabs and asks the parent to change the selection, but never changes it itself. A
 * click emits an index, the parent sets `selected`, and the new tab's id then makes the row scroll
 * to it. Resizing the element scrolls to the selected tab as well. Arrow keys work on the rendered
 * buttons and move only the focus.
 */
import { NgComponentOutlet } from '@angular/common';
import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  output,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { observeResize } from '@core/utils/stream-operators.model';
import { type OptionsMenuOption, OptionsMenuComponent } from '@ui-kit/menus/options-menu.component';
import { ScrollStripComponent } from '@ui-kit/scroll/scroll-strip.component';
import { isBlankTooltip } from '@ui-kit/tooltip/tooltip.model';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { TabButtonComponent } from './tab-button.component';
import { findNextTab, type TabListTab, type TabVariant } from './tab-list.model';

/**
 * A row of tabs. The parent component renders the panels and sets `selected` when `tabSelected`
 * emits. Buttons inside this element are shown to the right of the tabs.
 */
@Component({
  selector: 'app-tab-list',
  imports: [
    NgComponentOutlet,
    OptionsMenuComponent,
    ScrollStripComponent,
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

  private readonly list = viewChild.required<ElementRef<HTMLElement>>('list');
  private readonly strip = viewChild.required(ScrollStripComponent);
  /**
   * When this id changes, the row scrolls to the selected tab. When only a tab's count changes, the
   * row must not scroll.
   */
  private readonly selectedId = computed(() => this.tabs()[this.selected() ?? -1]?.id);
  protected readonly isBlankTooltip = isBlankTooltip;

  constructor() {
    effect(() => {
      const selected = this.selected() ?? -1;
      const { length } = this.tabs();
      // Null counts as -1 and passes even with an empty list. With three tabs, index 2 passes and
      // 3 throws.
      if (selected < length) return;
      throw new Error(
        `Selected index is ${selected} (the ${selected + 1} tab) but the total amount of tabs is ${length}. Check inputs.`,
      );
    });
    observeResize(inject<ElementRef<HTMLElement>>(ElementRef).nativeElement)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.scrollToSelectedTab());
    // Runs after rendering, so that the element of a newly added tab exists before the row scrolls
    // to it.
    afterRenderEffect(() => {
      if (this.selectedId() !== undefined) this.scrollToSelectedTab();
    });
  }

  protected handleTabClick(index: number): void {
    // A click on the tab that is already selected emits nothing.
    if (index !== this.selected()) this.tabSelected.emit(index);
  }

  /** The arrow keys only move the focus. Enter and Space select the focused tab. */
  protected onKeydown(event: KeyboardEvent): void {
    if (event.key !== 'ArrowLeft' && event.key !== 'ArrowRight') return;
    const tabButtons = [
      ...this.list().nativeElement.querySelectorAll<HTMLButtonElement>('[role=tab]'),
    ];
    if (!tabButtons.length) return;
    const focusedIndex = tabButtons.findIndex((button) => button === document.activeElement);
    // If no tab has the focus, the search starts at the selected tab. With no selection either it
    // starts at -1, from where ArrowRight reaches index 0.
    const startIndex = focusedIndex >= 0 ? focusedIndex : (this.selected() ?? -1);
    const step = event.key === 'ArrowLeft' ? -1 : 1;
    const nextIndex = findNextTab(tabButtons, startIndex, step);
    tabButtons[nextIndex]?.focus();
    // Keeps the browser from also scrolling in response to the arrow key.
    event.preventDefault();
  }

  /**
   * The list's child elements must be in the same order as `tabs`. The selection is read
   * untracked, so that the render effect does not run again when the index changes but the id
   * stays the same. Without a selection, index -1 finds no element and nothing scrolls.
   */
  private scrollToSelectedTab(): void {
    const tab = this.list().nativeElement.children[untracked(this.selected) ?? -1];
    if (tab) this.strip().reveal(tab);
  }
}
