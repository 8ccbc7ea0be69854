import { DestroyRef, Directive, effect, ElementRef, inject, input } from '@angular/core';
import type { MatMenuTrigger } from '@angular/material/menu';

const openDelayMs = 200;
const closeDelayMs = 100;

/** Turns a click menu into a hover menu: goes on the trigger, its partner into the panel. */
@Directive({
  selector: '[appDropdownHoverHost]',
  exportAs: 'hoverHost',
  host: {
    '(mouseenter)': 'enterButton()',
    '(mouseleave)': 'leaveButton()',
  },
})
export class DropdownHoverHostDirective {
  readonly appDropdownHoverHost = input.required<MatMenuTrigger>();

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private isOverButton = false;
  private isOverMenu = false;
  private openTimer?: ReturnType<typeof setTimeout>;
  private closeTimer?: ReturnType<typeof setTimeout>;

  constructor() {
    effect((onCleanup) => {
      const trigger = this.appDropdownHoverHost();
      // A click on the trigger would close what the pointer has just opened.
      trigger.toggleMenu = () => trigger.openMenu();
      // The pointer must go on reaching the page under the open menu.
      const removeBackdrop = () => {
        if (trigger.menu) trigger.menu.hasBackdrop = false;
      };
      removeBackdrop();
      const opened = trigger.menuOpened.subscribe(removeBackdrop);
      onCleanup(() => opened.unsubscribe());
    });
    inject(DestroyRef).onDestroy(() => {
      clearTimeout(this.openTimer);
      clearTimeout(this.closeTimer);
    });
  }

  protected enterButton(): void {
    this.isOverButton = true;
    this.openTimer = setTimeout(() => this.appDropdownHoverHost().openMenu(), openDelayMs);
  }

  protected leaveButton(): void {
    this.isOverButton = false;
    clearTimeout(this.openTimer);
    this.closeUnlessOver();
  }

  enterMenu(): void {
    this.isOverMenu = true;
  }

  leaveMenu(): void {
    this.isOverMenu = false;
    this.closeUnlessOver();
  }

  closeDropdown(): void {
    this.appDropdownHoverHost().closeMenu();
    // Closed by the pointer, the trigger must not look focused.
    const marks = ['focused', 'program-focused', 'mouse-focused', 'keyboard-focused'];
    this.element.classList.remove(...marks.map((mark) => `cdk-${mark}`));
  }

  private closeUnlessOver(): void {
    clearTimeout(this.closeTimer);
    this.closeTimer = setTimeout(() => {
      if (!this.isOverButton && !this.isOverMenu && this.appDropdownHoverHost().menuOpen) {
        this.closeDropdown();
      }
    }, closeDelayMs);
  }
}

@Directive({
  selector: '[appDropdownHover]',
  exportAs: 'dropdownHover',
  host: {
    '(mouseenter)': 'appDropdownHover().enterMenu()',
    '(mouseleave)': 'appDropdownHover().leaveMenu()',
  },
})
export class DropdownHoverDirective {
  readonly appDropdownHover = input.required<DropdownHoverHostDirective>();
}
