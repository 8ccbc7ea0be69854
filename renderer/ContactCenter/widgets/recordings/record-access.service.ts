import { inject, Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { CommunicationsQuery } from '@data/communications/communications.query';
import { CommunicationsService } from '@data/communications/communications.service';
import { firstValueFrom } from 'rxjs';

/** Checks whether the user may still open a recording that is visible. */
@Service()
export class RecordAccessService {
  private readonly communicationsQuery = inject(CommunicationsQuery);
  private readonly communicationsService = inject(CommunicationsService);

  /**
   * Subscribes from the start, because the query only notices changed rights while it has
   * subscribers.
   */
  private readonly areChecksRequired = toSignal(
    this.communicationsQuery.select('accessChecksRequired'),
  );

  /**
   * Asks the backend only if the user's rights have changed, and never again after a refusal. If
   * the request fails, shows a toast and throws.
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
