import { inject, Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { CommunicationsQuery } from '@data/communications/communications.query';
import { CommunicationsService } from '@data/communications/communications.service';
import { firstValueFrom } from 'rxjs';

/** Knows whether the user may still open a record that is on screen. */
@Service()
export class RecordAccessService {
  private readonly communicationsQuery = inject(CommunicationsQuery);
  private readonly communicationsService = inject(CommunicationsService);

  /** Followed from the beginning, since the query notices changes of the rights only while in use. */
  private readonly areChecksRequired = toSignal(
    this.communicationsQuery.select('accessChecksRequired'),
  );

  /**
   * Asks the service only after a change of the rights, and never again for a record that it
   * refused. Throws if that fails, which has been shown.
   */
  async checkAccess(requestGuid: string): Promise<boolean> {
    if (!this.areChecksRequired()) return true;
    if (await this.isBlocked(requestGuid)) return false;
    await this.communicationsService.updateRequestAccessState(requestGuid);
    return !(await this.isBlocked(requestGuid));
  }

  private isBlocked(requestGuid: string): Promise<boolean> {
    return firstValueFrom(
      this.communicationsQuery.selectRequestBlocked(requestGuid, { waitForLoading: true }),
    );
  }
}
