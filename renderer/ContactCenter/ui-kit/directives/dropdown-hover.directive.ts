import { DestroyRef, Directive, ElementRef, inject, input, type OnInit } from '@angular/core';
import { MatMenu, type MatMenuTrigger } from '@angular/material/menu';

const openDelayMs = 200;
const closeDelayMs = 100;

/**
 * Turns a click menu into a hover menu: goes on the trigger, its partner into the panel. Under the
 * pointer the menu leaves the focus where it is; a click or a key brings it into the menu.
 */
@Directive({
  selector: '[appDropdownHoverHost]',
  exportAs: 'hoverHost',
  host: {
    '(mouseenter)': 'enterButton()',
    '(mouseleave)': 'leaveButton()',
  },
})
export class DropdownHoverHostDirective implements OnInit {
  readonly appDropdownHoverHost = input.required<MatMenuTrigger>();

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private isOverButton = false;
  private isOverMenu = false;
  private openTimer?: ReturnType<typeof setTimeout>;
  private closeTimer?: ReturnType<typeof setTimeout>;

  constructor() {
    inject(DestroyRef).onDestroy(() => {
      clearTimeout(this.openTimer);
      clearTimeout(this.closeTimer);
    });
  }

  /** The trigger stands on the same element, and ends its streams with it. */
  ngOnInit(): void {
    const trigger = this.appDropdownHoverHost();
    // A click on the trigger would close what the pointer has just opened.
    trigger.toggleMenu = () => this.openWithFocus();
    trigger.menuClosed.subscribe(() => this.followKeyboard());
  }

  enterButton(): void {
    this.isOverButton = true;
    this.openTimer = setTimeout(() => this.openWithoutFocus(), openDelayMs);
  }

  leaveButton(): void {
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

  /** The menu answers to keys and gives the focus back when it closes. */
  followKeyboard(): void {
    const trigger = this.appDropdownHoverHost();
    trigger.restoreFocus = true;
    if (!trigger.menu) return;
    Reflect.deleteProperty(trigger.menu, 'focusFirstItem');
    Reflect.deleteProperty(trigger.menu, '_handleKeydown');
  }

  closeDropdown(): void {
    this.appDropdownHoverHost().closeMenu();
    // Closed by the pointer, the trigger must not look focused.
    const marks = ['focused', 'program-focused', 'mouse-focused', 'keyboard-focused'];
    this.element.classList.remove(...marks.map((mark) => `cdk-${mark}`));
  }

  private openWithoutFocus(): void {
    const trigger = this.appDropdownHoverHost();
    const { menu } = trigger;
    if (trigger.menuOpen || !(menu instanceof MatMenu)) return;
    trigger.restoreFocus = false;
    menu.focusFirstItem = () => {};
    // An open menu hears what is typed anywhere on the page, and would look for its entries by it.
    menu._handleKeydown = ({ key }) => {
      if (key === 'Escape') menu.closed.emit('keydown');
    };
    this.openWithoutBackdrop();
  }

  private openWithFocus(): void {
    const trigger = this.appDropdownHoverHost();
    this.followKeyboard();
    if (!trigger.menuOpen) this.openWithoutBackdrop();
    else if (this.element.matches(':focus-visible')) trigger.menu?.focusFirstItem('keyboard');
    else trigger.menu?.focusFirstItem('mouse');
  }

  /** The pointer must go on reaching the page under the open menu. */
  private openWithoutBackdrop(): void {
    const trigger = this.appDropdownHoverHost();
    if (trigger.menu) trigger.menu.hasBackdrop = false;
    trigger.openMenu();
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
    '(focusin)': 'appDropdownHover().followKeyboard()',
  },
})
export class DropdownHoverDirective {
  readonly appDropdownHover = input.required<DropdownHoverHostDirective>();
}
