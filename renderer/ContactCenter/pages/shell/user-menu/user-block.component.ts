/*
 * Makes the avatar button the trigger for a menu that the parent passes in, so this component
 * needs to know nothing about the menu's entries. The trigger also reports whether the menu is
 * open, which keeps the button highlighted after the pointer has left it. The user's name serves
 * as both the icon's name and part of the button's accessible label.
 */
import { Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { type MatMenuPanel, MatMenuTrigger } from '@angular/material/menu';
import { UserIconComponent } from '@data/people/user-icon.component';
import { getFullUserName } from '@data/users/user-rules.model';
import { UsersQuery } from '@data/users/users.query';

/** The signed-in user's avatar. Clicking it opens the user menu. */
@Component({
  selector: 'app-user-block',
  imports: [MatMenuTrigger, UserIconComponent],
  template: `
    <button
      type="button"
      #trigger="matMenuTrigger"
      [class.open]="trigger.menuOpen"
      [attr.aria-label]="'User menu: ' + name()"
      [matMenuTriggerFor]="menu()"
    >
      <app-user-icon
        size="semi-large"
        dark
        [imageUrl]="user()?.avatars?.default_url"
        [name]="name()"
      />
    </button>
  `,
  styles: `
    button {
      position: relative;
      display: block;
      border-radius: 50%;

      &::after {
        position: absolute;
        inset: 0;
        border-radius: inherit;
        background: var(--color-primary-220-30);
        content: '';
        opacity: 0;
        transition: opacity var(--animation-duration);
      }
      &:is(:hover, .open)::after {
        opacity: 1;
      }
    }
  `,
})
export class UserBlockComponent {
  /**
   * The parent must bind this, but may pass null. The trigger then has nothing to open.
   */
  readonly menu = input.required<MatMenuPanel | null>();

  /**
   * Undefined before the first emission, hence the optional chaining in the template.
   */
  protected readonly user = toSignal(inject(UsersQuery).current$);
  protected readonly name = computed(() => getFullUserName(this.user()));
}
