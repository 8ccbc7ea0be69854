import { inject, Injector, Service } from '@angular/core';
import { UsersQuery } from '@data/users/users.query';
import { UsersService } from '@data/users/users.service';
import { openCenteredOverlay } from '../dialogs/open-centered-overlay';
import { BulkInviteComponent } from './bulk-invite.component';
import { type BulkInviteValue, toAgents } from './bulk-invite.model';

/** Opens the dialog for invitations, and sends them after it has closed. */
@Service()
export class BulkInviteController {
  private readonly injector = inject(Injector);
  private readonly usersQuery = inject(UsersQuery);
  private readonly usersService = inject(UsersService);
  /** What was typed for an invitation that has failed as a whole. */
  private failed: BulkInviteValue | null = null;

  showModal(): void {
    openCenteredOverlay(this.injector, BulkInviteComponent, {
      initialValue: this.failed,
      send: (value: BulkInviteValue) => void this.send(value),
    });
  }

  private async send(value: BulkInviteValue): Promise<void> {
    this.failed = null;
    await this.usersService.bulkInvite(toAgents(value));
    // A report names those who could not be added.
    if (!this.usersQuery.getValue().bulkInviteResult?.file) this.failed = value;
  }
}
