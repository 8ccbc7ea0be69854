import { SlicePipe } from '@angular/common';
import { booleanAttribute, Component, computed, input } from '@angular/core';
import { MatMenu, MatMenuContent, MatMenuTrigger } from '@angular/material/menu';
import { getFullUserName } from '../users/user-rules.model';
import type { User } from '../users/user.model';
import {
  DropdownHoverDirective,
  DropdownHoverHostDirective,
} from '@ui-kit/directives/dropdown-hover.directive';
import { IconChevronDownComponent } from '@ui-kit/icons/icons.component';
import { RowWindowDirective } from '@ui-kit/scroll/row-window.directive';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { UserIconComponent } from './user-icon.component';

/**
 * Shows users as overlapping avatars. If there are too many, a circle shows how many are hidden.
 */
@Component({
  selector: 'app-user-stack',
  imports: [
    CutTextDirective,
    DropdownHoverDirective,
    DropdownHoverHostDirective,
    IconChevronDownComponent,
    MatMenu,
    MatMenuContent,
    MatMenuTrigger,
    RowWindowDirective,
    SlicePipe,
    UserIconComponent,
  ],
  templateUrl: './user-stack.component.html',
  styleUrl: './user-stack.component.scss',
})
export class UserStackComponent {
  /** All users without an id share a single avatar. */
  readonly users = input<readonly Partial<User>[]>([]);
  readonly wide = input(false, { transform: booleanAttribute });
  /** The maximum number of avatars. The circle with the number of hidden users counts as one. */
  readonly maxCount = input(5);
  /** Whether the user can open a list of the hidden users. */
  readonly allowDetails = input(false, { transform: booleanAttribute });

  private readonly entries = computed(() => {
    const entries = new Map<
      User['id'] | undefined,
      { id?: User['id']; name: string; imageUrl?: string }
    >();
    for (const user of this.users()) {
      if (entries.has(user.id)) continue;
      const { id, avatars } = user;
      entries.set(id, { id, name: getFullUserName(user), imageUrl: avatars?.small_url });
    }
    return [...entries.values()];
  });
  private readonly shownCount = computed(() =>
    this.entries().length > this.maxCount() ? this.maxCount() - 1 : this.entries().length,
  );
  protected readonly displayedUsers = computed(() => this.entries().slice(0, this.shownCount()));
  protected readonly hiddenUsers = computed(() => this.entries().slice(this.shownCount()));
  /**
   * The row heights in the list of hidden users. All rows except the first are taller, because they
   * have an arrow above the avatar.
   */
  protected readonly rowHeights = computed(() =>
    this.hiddenUsers().map((_, index) => (index === 0 ? 24 : 40)),
  );
}
