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
  /** What the user entered for a failed invitation. The next dialog starts with these values. */
  private restorableValue: BulkInviteValue | null = null;

  showModal(): void {
    openCenteredOverlay(this.injector, BulkInviteComponent, {
      initialValue: this.restorableValue,
      send: (value: BulkInviteValue) => void this.sendInvitation(value),
    });
  }

  private async sendInvitation(value: BulkInviteValue): Promise<void> {
    this.restorableValue = null;
    await this.usersService.bulkInvite(toAgents(value));
    // After processing an invitation, the backend returns a file with the result for each agent.
    const isProcessed = !!this.usersQuery.getValue().bulkInviteResult?.file;
    if (!isProcessed) this.restorableValue = value;
  }
}
