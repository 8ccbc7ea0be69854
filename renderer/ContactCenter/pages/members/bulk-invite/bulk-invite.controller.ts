import { inject, Injector, Service } from '@angular/core';
import { UsersQuery } from '@data/users/users.query';
import { UsersService } from '@data/users/users.service';
import { openCenteredOverlay } from '../dialogs/open-centered-overlay';
import { BulkInviteComponent } from './bulk-invite.component';
import { type BulkInviteValue, toAgents } from './bulk-invite.model';

/** Opens the invitation dialog and sends the invitation in the background. */
@Service()
export class BulkInviteController {
  private readonly injector = inject(Injector);
  private readonly usersQuery = inject(UsersQuery);
  private readonly usersService = inject(UsersService);
  /**
   * What the user entered for the last invitation, unless there is a report of the agents who weren't
   * added. Prefills the next dialog.
   */
  private failedValue: BulkInviteValue | null = null;

  showModal(): void {
    openCenteredOverlay(this.injector, BulkInviteComponent, {
      initialValue: this.failedValue,
      send: (value: BulkInviteValue) => void this.send(value),
    });
  }

  private async send(value: BulkInviteValue): Promise<void> {
    this.failedValue = null;
    await this.usersService.bulkInvite(toAgents(value));
    // Without a report of the agents who weren't added, the next dialog restores the user's input.
    if (!this.usersQuery.getValue().bulkInviteResult?.file) this.failedValue = value;
  }
}
