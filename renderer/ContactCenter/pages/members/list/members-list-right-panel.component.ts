/*
 * Decides which of two cards lies in front. The user's latest action sets `chosenCard`, and
 * `frontCard` corrects that choice when the chosen card has nothing to show. The result also flows
 * back to `UserActionsController`, which is told whether the details card is covered.
 */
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

/** Two stacked cards: one with the open member's details, one with the selected members. */
@Component({
  selector: 'app-members-list-right-panel',
  imports: [TooltipDirective, UserDetailsCardComponent, UsersBatchOperationsComponent],
  templateUrl: './members-list-right-panel.component.html',
  styleUrl: './members-list-right-panel.component.scss',
})
export class MembersListRightPanelComponent {
  /** Whether the softphone covers this panel. */
  readonly covered = input(false, { transform: booleanAttribute });

  private readonly userActionsController = inject(UserActionsController);

  protected readonly hasDetails = inject(UsersQuery).selectSignal(
    (users) => !!users.getExistingUser(users.getActiveId() ?? ''),
  );
  private readonly selectedUsers = toSignal(this.userActionsController.usersSelected$, {
    initialValue: [],
  });
  protected readonly hasBatch = computed(() => this.selectedUsers().length > 0);
  private readonly chosenCard = signal<Card>('details');
  /**
   * Without a selection the details card is in front, even if `chosenCard` is still 'batch' from
   * an earlier selection. The stored choice matters only when both cards have content.
   */
  protected readonly frontCard = computed((): Card => {
    if (!this.hasBatch()) return 'details';
    return this.hasDetails() ? this.chosenCard() : 'batch';
  });

  constructor() {
    // The details card counts as covered if the softphone hides the whole panel or the batch card
    // lies in front.
    effect(() => {
      this.userActionsController.isCardCovered = this.covered() || this.frontCard() !== 'details';
    });
    // Each change that leaves members selected brings the batch card forward, even if the user had
    // switched to the details. An emptied selection needs no action, because `frontCard` handles
    // it.
    this.userActionsController.selection$
      .pipe(takeUntilDestroyed())
      .subscribe((selection) => selection.size > 0 && this.chosenCard.set('batch'));
    this.userActionsController.cardClicked$
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.chosenCard.set('details'));
  }

  protected switchTo(card: Card): void {
    this.chosenCard.set(card);
  }
}
