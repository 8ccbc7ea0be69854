import {
  booleanAttribute,
  Component,
  computed,
  effect,
  inject,
  input,
  signal,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { UsersQuery } from '@data/users/users.query';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { UserActionsController } from '../actions/user-actions.controller';
import { UsersBatchOperationsComponent } from '../batch/users-batch-operations.component';
import { UserDetailsCardComponent } from '../details/user-details-card.component';

type Card = 'details' | 'batch';

/** Two cards, one in front of the other: the member who is open, and those who are selected. */
@Component({
  selector: 'app-members-list-right-panel',
  imports: [TooltipDirective, UserDetailsCardComponent, UsersBatchOperationsComponent],
  templateUrl: './members-list-right-panel.component.html',
  styleUrl: './members-list-right-panel.component.scss',
})
export class MembersListRightPanelComponent {
  /** The softphone lies over both cards. */
  readonly covered = input(false, { transform: booleanAttribute });

  private readonly userActionsController = inject(UserActionsController);

  protected readonly hasDetails = inject(UsersQuery).selectSignal(
    (users) => !!users.getExistingUser(users.getActiveId() ?? ''),
  );
  private readonly selected = toSignal(this.userActionsController.usersSelected$, {
    initialValue: [],
  });
  protected readonly hasBatch = computed(() => this.selected().length > 0);
  private readonly chosen = signal<Card>('details');
  /** The card that shows in front. */
  protected readonly front = computed((): Card => {
    if (!this.hasBatch()) return 'details';
    return this.hasDetails() ? this.chosen() : 'batch';
  });

  constructor() {
    effect(() => {
      this.userActionsController.isCardCovered = this.covered() || this.front() !== 'details';
    });
    this.userActionsController.selection$
      .pipe(takeUntilDestroyed())
      .subscribe((selection) => selection.size > 0 && this.chosen.set('batch'));
    this.userActionsController.cardClicked$
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.chosen.set('details'));
  }

  protected switchTo(card: Card): void {
    this.chosen.set(card);
  }
}
