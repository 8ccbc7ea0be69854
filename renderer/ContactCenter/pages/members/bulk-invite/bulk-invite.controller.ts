import { inject, Injector, Service } from '@angular/core';
import { UsersQuery } from '@data/users/users.query';
import { UsersService } from '@data/users/users.service';
import { openCenteredOverlay } from '../dialogs/open-centered-overlay';
import { BulkInviteComponent } from './bulk-invite.component';
import { type BulkInviteValue, toAgents } from './bulk-invite.model';

/** Opens the invitation dialog, and sends the invitation in the background. */
@Service()
export class BulkInviteController {
  private readonly injector = inject(Injector);
  private readonly usersQuery = inject(UsersQuery);
  private readonly usersService = inject(UsersService);
  /** The input of an invitation that failed without a report. The next dialog starts with it. */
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
    // If there is a report, it lists the agents who could not be added.
    if (!this.usersQuery.getValue().bulkInviteResult?.file) this.failedValue = value;
  }
}
