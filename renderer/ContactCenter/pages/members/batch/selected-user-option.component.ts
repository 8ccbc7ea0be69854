/*
 * Shows a member's icon, name and role in a row, with a button that emits the member's guid. The
 * row doesn't change the selection itself; the parent has to remove the guid from it. The button
 * is transparent until the row is hovered or the button has visible keyboard focus, but it keeps
 * its place in the layout and in the tab order. The fixed height of 64px has to match `ROW_HEIGHT`
 * in the batch operations component.
 */
import { Component, computed, input, output } from '@angular/core';
import { UserIconComponent } from '@data/people/user-icon.component';
import { UserRoleContainerComponent } from '@data/people/user-role-container.component';
import { getFullUserName } from '@data/users/user-rules.model';
import type { User } from '@data/users/user.model';
import { TertiaryButtonComponent } from '@ui-kit/buttons/tertiary-button.component';
import { IconCloseComponent } from '@ui-kit/icons/icons.component';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';

/** The row of a selected member, with a button that unselects them. */
@Component({
  selector: 'app-selected-user-option',
  imports: [
    CutTextDirective,
    IconCloseComponent,
    TertiaryButtonComponent,
    TooltipDirective,
    UserIconComponent,
    UserRoleContainerComponent,
  ],
  template: `
    <app-user-icon
      size="adaptive-pre-medium"
      [imageUrl]="user().avatars?.small_url"
      [name]="name()"
    />
    <div class="texts">
      <b appCutText id-test="user-option-fullname">{{ name() }}</b>
      <app-user-role-container [user]="user()" />
    </div>
    <button
      app-tertiary-button
      type="button"
      appTooltip="Unselect"
      [attr.aria-label]="'Unselect ' + name()"
      [attr.id-test]="'user-option-deselect-' + user().userGuid"
      (click)="deselect.emit(user().userGuid)"
    >
      <app-icon-close />
    </button>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: var(--space-m);
      height: 64px;
      padding: 0 var(--space-s);
      border-radius: var(--radius-m);

      &:hover {
        background: var(--tint-hover);
      }
    }
    .texts {
      flex: 1;
      min-width: 0;
    }
    b {
      display: block;
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    app-user-role-container {
      color: var(--text-muted);
    }
    button:not(:focus-visible) {
      opacity: 0;

      :host(:hover) & {
        opacity: 1;
      }
    }
  `,
  host: { '[attr.id-test]': "'user-option-' + user().userGuid" },
})
export class SelectedUserOptionComponent {
  /**
   * The template reads `avatars` with optional chaining, so a member without avatars gets an icon
   * based on the name alone.
   */
  readonly user = input.required<User>();
  /** Emits the guid of the member. */
  readonly deselect = output<string>();

  /**
   * Shared by the icon, the visible text and the button's accessible label, so the three stay the
   * same when `user` changes.
   */
  protected readonly name = computed(() => getFullUserName(this.user()));
}
