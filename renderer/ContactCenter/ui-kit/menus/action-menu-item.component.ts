import { booleanAttribute, Component, input, output } from '@angular/core';

/**
 * An item of `app-dropdown-actions-menu`. Mark its icon with the attribute `menu-icon` and its text
 * with `menu-label`.
 */
@Component({
  selector: 'app-action-menu-item',
  template: `
    <button
      type="button"
      role="menuitem"
      [disabled]="disabled()"
      (click)="clicked.emit()"
      (mouseenter)="button.focus({ preventScroll: true })"
      #button
    >
      <span class="icon"><ng-content select="[menu-icon]" /></span>
      <span class="label"><ng-content select="[menu-label]" /></span>
    </button>
  `,
  styles: `
    :host {
      display: block;
    }
    button {
      display: flex;
      align-items: center;
      gap: 12px;
      width: 100%;
      min-height: 32px;
      padding: 6px 12px;
      border-radius: var(--radius-s);
      white-space: nowrap;

      &:is(:hover, :focus-visible) {
        outline: none;
        background: var(--tint-hover);
      }
      &:disabled {
        background: none;
        opacity: 0.4;
      }
    }
    .icon {
      width: 16px;
      height: 16px;
    }
  `,
  // A click on a disabled button would reach the menu, which closes on every click.
  host: { '(click)': 'disabled() && $event.stopPropagation()' },
})
export class ActionMenuItemComponent {
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly clicked = output();
}
