import { DestroyRef, Directive, ElementRef, inject, input, type OnInit } from '@angular/core';
import { MatMenu, type MatMenuTrigger } from '@angular/material/menu';

const openDelayMs = 200;
const closeDelayMs = 100;

/**
 * Opens a menu on hover. A click or key press also moves the focus into the menu. Use this
 * directive on the menu's trigger, and `appDropdownHover` on the menu's content.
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

  ngOnInit(): void {
    const trigger = this.appDropdownHoverHost();
    // By default, a click on the trigger would close a menu that has just opened on hover.
    trigger.toggleMenu = () => this.openOrFocusMenu();
    // Needs no cleanup, because the menu's trigger is destroyed together with this directive.
    trigger.menuClosed.subscribe(() => {
      // The browser sends no `mouseleave` if the menu disappears under the pointer. Without this
      // line, the menu would stay open after the next hover.
      this.isOverMenu = false;
      this.restoreMenuKeyboard();
    });
  }

  enterButton(): void {
    this.isOverButton = true;
    this.openTimer = setTimeout(() => this.openWithoutFocus(), openDelayMs);
  }

  leaveButton(): void {
    this.isOverButton = false;
    clearTimeout(this.openTimer);
    this.closeUnlessHovered();
  }

  enterMenu(): void {
    this.isOverMenu = true;
  }

  leaveMenu(): void {
    this.isOverMenu = false;
    this.closeUnlessHovered();
  }

  /** Reverts the changes that `openWithoutFocus` made to the menu's keyboard behaviour. */
  restoreMenuKeyboard(): void {
    const trigger = this.appDropdownHoverHost();
    trigger.restoreFocus = true;
    if (!trigger.menu) return;
    restoreClassMethod(trigger.menu, 'focusFirstItem');
    restoreClassMethod(trigger.menu, '_handleKeydown');
  }

  closeDropdown(): void {
    this.appDropdownHoverHost().closeMenu();
    this.removeFocusStyle();
  }

  /** The trigger must not look focused after the pointer has left the menu. */
  private removeFocusStyle(): void {
    this.element.classList.remove(
      'cdk-focused',
      'cdk-program-focused',
      'cdk-mouse-focused',
      'cdk-keyboard-focused',
    );
  }

  openWithoutFocus(): void {
    const trigger = this.appDropdownHoverHost();
    const { menu } = trigger;
    if (trigger.menuOpen || !(menu instanceof MatMenu)) return;
    trigger.restoreFocus = false;
    menu.focusFirstItem = () => {};
    // By default, the open menu would react to every key that is typed on the page, and focus the
    // entry that begins with the typed letters.
    menu._handleKeydown = ({ key }) => {
      if (key === 'Escape') menu.closed.emit('keydown');
    };
    this.openWithoutBackdrop();
  }

  private openOrFocusMenu(): void {
    const trigger = this.appDropdownHoverHost();
    this.restoreMenuKeyboard();
    if (!trigger.menuOpen) {
      this.openWithoutBackdrop();
      return;
    }
    const isKeyboardUsed = this.element.matches(':focus-visible');
    trigger.menu?.focusFirstItem(isKeyboardUsed ? 'keyboard' : 'mouse');
  }

  /** A backdrop would block clicks and hovering on the rest of the page. */
  private openWithoutBackdrop(): void {
    const trigger = this.appDropdownHoverHost();
    if (trigger.menu) trigger.menu.hasBackdrop = false;
    trigger.openMenu();
  }

  private closeUnlessHovered(): void {
    clearTimeout(this.closeTimer);
    this.closeTimer = setTimeout(() => {
      const isHovered = this.isOverButton || this.isOverMenu;
      if (!isHovered && this.appDropdownHoverHost().menuOpen) this.closeDropdown();
    }, closeDelayMs);
  }
}

/** Removes an override from the object, so that it uses the method of its class again. */
const restoreClassMethod = (object: object, method: string) =>
  Reflect.deleteProperty(object, method);

@Directive({
  selector: '[appDropdownHover]',
  exportAs: 'dropdownHover',
  host: {
    '(mouseenter)': 'appDropdownHover().enterMenu()',
    '(mouseleave)': 'appDropdownHover().leaveMenu()',
    '(focusin)': 'appDropdownHover().restoreMenuKeyboard()',
  },
})
export class DropdownHoverDirective {
  readonly appDropdownHover = input.required<DropdownHoverHostDirective>();
}
