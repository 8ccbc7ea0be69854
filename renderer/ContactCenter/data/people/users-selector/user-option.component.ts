/*
 * Renders one user as a checkbox with an avatar, name, role and optional extension. The parent
 * owns the selection: a change emits the opposite of `isSelected`, and the parent is expected to
 * send the new value back through that input. The tooltip is attached to an element around the
 * checkbox, so it doesn't sit on a control that may be disabled.
 */
import { booleanAttribute, Component, computed, input, output } from '@angular/core';
import { MatCheckbox } from '@angular/material/checkbox';
import { SearchHighlightDirective } from '@ui-kit/search/search-highlight.directive';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { getFullUserName } from '../../users/user-rules.model';
import type { User } from '../../users/user.model';
import { UserIconComponent } from '../user-icon.component';
import { UserRoleContainerComponent } from '../user-role-container.component';

@Component({
  selector: 'app-user-option',
  imports: [
    CutTextDirective,
    MatCheckbox,
    SearchHighlightDirective,
    TooltipDirective,
    UserIconComponent,
    UserRoleContainerComponent,
  ],
  template: `
    <div [appTooltip]="tooltip()">
      <mat-checkbox
        [checked]="isSelected()"
        [disabled]="isDisabled()"
        (change)="selected.emit(!isSelected())"
      >
        <span class="user">
          <app-user-icon [imageUrl]="user().avatars?.default_url" [name]="name()" />
          <span class="texts">
            <span class="first">
              <b appCutText [appSearchHighlight]="highlight()">{{ name() }}</b>
              <app-user-role-container [user]="user()" />
            </span>
            @if (user().extension; as extension) {
              <span class="extension">{{ extension }}</span>
            }
          </span>
        </span>
      </mat-checkbox>
    </div>
  `,
  styleUrl: './user-option.component.scss',
})
export class UserOptionComponent {
  readonly user = input.required<User>();
  readonly isSelected = input(false, { transform: booleanAttribute });
  /**
   * Independent of `isSelected`: a disabled option can still appear checked.
   */
  readonly isDisabled = input(false, { transform: booleanAttribute });
  /**
   * Null or undefined means that there is no text to show.
   */
  readonly tooltip = input<string | null>();
  /**
   * The search text to mark. It is applied to the name but not to the extension, in line with
   * `filterUsersByName`, which compares names only.
   */
  readonly highlight = input('');
  /** Emits the new state of the checkbox. */
  readonly selected = output<boolean>();

  protected readonly name = computed(() => getFullUserName(this.user()));
}
